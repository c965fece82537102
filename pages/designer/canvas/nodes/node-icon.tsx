import clsx from "clsx";
import type { Writable } from "#/base/cell";
import { formatIconSpec } from "#/pages/client/icon-spec";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { DesignerIcon } from "#/pages/kit/icons/designer-icon";
import { IconPickerPopover } from "#/pages/kit/icons/icon-picker-popover";
import styles from "./node-head.module.css";

interface NodeIconProps {
  /** As people see it, whoever brings it. */
  readonly icon: string | undefined;
  /** Absent where it can't be changed. */
  readonly icon$: Writable<string | undefined> | undefined;
}

/** What stands for a node or block; a click lets people choose another one. */
export function NodeIcon({ icon, icon$ }: NodeIconProps) {
  const words = useDesignerTexts();
  const picture = (
    <DesignerIcon src={icon} fallback={<i className="i-codicon:symbol-method" aria-hidden />} />
  );
  if (!icon$) return <span className={styles.icon}>{picture}</span>;
  return (
    <IconPickerPopover onChange={(next) => icon$.set(formatIconSpec(next))}>
      <button
        type="button"
        className={clsx(styles.button, styles.icon, designerClasses.noDrag)}
        aria-label={words("blockEditor.icon")}
      >
        {picture}
      </button>
    </IconPickerPopover>
  );
}
