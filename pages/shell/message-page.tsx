import type { ReactNode } from "react";
import styles from "./message-page.module.css";

interface MessagePageProps {
  readonly title: string;
  readonly children: ReactNode;
  /** What one can do now. */
  readonly action?: ReactNode;
}

/** A page that has nothing but a few words to say. */
export function MessagePage({ title, children, action }: MessagePageProps) {
  return (
    <main className={styles.page}>
      <h1 className={styles.title}>{title}</h1>
      <div className={styles.text}>{children}</div>
      {action}
    </main>
  );
}
