import type { ReactNode } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./icon-tag.module.css";

interface IconTagProps {
  readonly icon: ReactNode;
  readonly name: string;
  /** Told to those who point at it. */
  readonly title?: string;
  readonly onRemove: () => void;
}

/** Something that goes with the message, by its icon and its name. */
export function IconTag({ icon, name, title, onRemove }: IconTagProps) {
  const t = useTranslate();
  return (
    <span className={styles.tag} title={title}>
      {icon}
      <span className={styles.name}>{shownLine(name)}</span>
      <button
        type="button"
        className={styles.remove}
        aria-label={t("chat.sender.remove-attachment", { name })}
        onClick={onRemove}
      >
        <i className="i-hugeicons:cancel-01" aria-hidden />
      </button>
    </span>
  );
}
