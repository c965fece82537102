import { Tabs } from "@base-ui/react/tabs";
import { useState } from "react";
import iconPicker from "#/texts/source/tables/icon-picker";
import { tableTranslate } from "#/texts/table-translate";
import { IconButton } from "../icon-button";
import { useLanguage } from "../use-translate";
import { IconCrop } from "./icon-crop";
import { iconLibrary } from "./icon-library";
import styles from "./icon-picker.module.css";
import { IconSetPanel, type PickedIcon } from "./icon-set-panel";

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
  { name: "twemoji", label: "Emoji" },
  { name: "carbon", label: "Carbon" },
  { name: "simple-icons", label: "Logo", title: "Simple Icons" },
  { name: "fa6-solid", label: "FA6", title: "Font Awesome 6" },
];

/** For the next picker. */
let lastTab = "twemoji";

/** Lets the user choose an icon of a published set, or make one of a picture. */
export function IconPicker(props: IconPickerProps) {
  const { upload = false, defaultTab = lastTab, defaultColor, defaultImage } = props;
  const { onChange, onUpload, onCancel } = props;
  const t = tableTranslate(iconPicker, useLanguage());
  const tabs = [
    ...(upload ? [{ name: "upload", label: t("custom"), title: undefined }] : []),
    ...iconSets.filter(({ name }) => iconLibrary.hasSet(name)),
  ];
  const [wanted, setWanted] = useState(defaultTab);
  const tab = tabs.some(({ name }) => name === wanted) ? wanted : "carbon";

  const open = (name: string) => {
    lastTab = name;
    setWanted(name);
  };
  return (
    <Tabs.Root className={styles.picker} value={tab} onValueChange={open}>
      <header className={styles.tabs}>
        <Tabs.List className={styles.list}>
          {tabs.map(({ name, label, title }) => (
            <Tabs.Tab key={name} value={name} title={title} className={styles.tab}>
              {label}
            </Tabs.Tab>
          ))}
        </Tabs.List>
        <IconButton label={t("close")} icon="i-hugeicons:cancel-01" tooltip={false} onClick={onCancel} />
      </header>
      <Tabs.Panel key={tab} value={tab} className={styles.panel}>
        {tab === "upload" ? (
          <IconCrop t={t} defaultImage={defaultImage} onUpload={(image) => onUpload?.(image)} />
        ) : (
          <IconSetPanel t={t} collection={tab} defaultColor={defaultColor} onChange={onChange} />
        )}
      </Tabs.Panel>
    </Tabs.Root>
  );
}
