import { useState } from "react";
import iconPicker from "#/texts/source/tables/icon-picker";
import { tableTranslate } from "#/texts/table-translate";
import { IconButton } from "../icon-button";
import { Tabs } from "../tabs";
import { useLanguage } from "../use-translate";
import { IconCrop } from "./icon-crop";
import { iconLibrary } from "./icon-library";
import { IconSetPanel, type PickedIcon } from "./icon-set-panel";
import styles from "./icon-picker.module.css";

export interface IconPickerProps {
  /** Takes a picture of the user's own too. */
  readonly upload?: boolean;
  /** A set, or "upload"; what was open last when absent. */
  readonly defaultTab?: string;
  readonly defaultColor?: string;
  /** The address of a picture to begin with. */
  readonly defaultImage?: string;
  readonly onChange: (icon: PickedIcon) => void;
  readonly onUpload?: (image: Blob) => void;
  readonly onCancel: () => void;
}

const iconSets = [
  { value: "twemoji", label: "Emoji" },
  { value: "carbon", label: "Carbon" },
  { value: "simple-icons", label: "Logo", title: "Simple Icons" },
  { value: "fa6-solid", label: "FA6", title: "Font Awesome 6" },
];

/** For the next picker. */
let lastTab = "twemoji";

/** Lets the user choose an icon of a published set, or make one of a picture. */
export function IconPicker(props: IconPickerProps) {
  const { upload = false, defaultTab = lastTab, defaultColor, defaultImage } = props;
  const { onChange, onUpload, onCancel } = props;
  const t = tableTranslate(iconPicker, useLanguage());
  const tabs = [
    ...(upload ? [{ value: "upload", label: t("custom"), title: undefined }] : []),
    ...iconSets.filter(({ value }) => iconLibrary.hasSet(value)),
  ];
  const [wanted, setWanted] = useState(defaultTab);
  const tab = tabs.some(({ value }) => value === wanted) ? wanted : "carbon";

  const open = (name: string) => {
    lastTab = name;
    setWanted(name);
  };
  return (
    <Tabs
      className={styles.picker}
      label={t("icon")}
      value={tab}
      tabs={tabs}
      onChange={open}
      extra={
        <IconButton label={t("close")} icon="i-hugeicons:cancel-01" tooltip={false} onClick={onCancel} />
      }
    >
      {tab === "upload" ? (
        <IconCrop t={t} defaultImage={defaultImage} onUpload={(image) => onUpload?.(image)} />
      ) : (
        <IconSetPanel t={t} collection={tab} defaultColor={defaultColor} onChange={onChange} />
      )}
    </Tabs>
  );
}
