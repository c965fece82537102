import type { ReactNode } from "react";
import { noticeIcons } from "./notice-icons";
import styles from "./note.module.css";

interface NoteProps {
  readonly tone?: keyof typeof noticeIcons;
  readonly title?: string;
  readonly children?: ReactNode;
  /** What one can do about it. */
  readonly action?: ReactNode;
}

/** Something that the user should know, where it matters. */
export function Note({ tone = "info", title, children, action }: NoteProps) {
  return (
    <div className={styles.note} data-tone={tone} role={tone === "danger" ? "alert" : "status"}>
      <i className={noticeIcons[tone]} aria-hidden />
      <div className={styles.text}>
        {title && <div className={styles.title}>{title}</div>}
        {children}
      </div>
      {action}
    </div>
  );
}
