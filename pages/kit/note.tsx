import type { ReactNode } from "react";
import styles from "./note.module.css";

const icons = {
  info: "i-hugeicons:information-circle",
  success: "i-hugeicons:checkmark-circle-02",
  warning: "i-hugeicons:alert-02",
  danger: "i-hugeicons:alert-circle",
};

interface NoteProps {
  readonly tone?: keyof typeof icons;
  readonly title?: string;
  readonly children?: ReactNode;
  /** What one can do about it. */
  readonly action?: ReactNode;
}

/** Something that the user should know, where it matters. */
export function Note({ tone = "info", title, children, action }: NoteProps) {
  return (
    <div className={styles.note} data-tone={tone} role={tone === "danger" ? "alert" : "status"}>
      <i className={icons[tone]} aria-hidden />
      <div className={styles.text}>
        {title && <div className={styles.title}>{title}</div>}
        {children}
      </div>
      {action}
    </div>
  );
}
