import type { ReactNode } from "react";
import styles from "./message-page.module.css";

interface MessagePageProps {
  readonly image?: string;
  readonly title: string;
  readonly children: ReactNode;
  /** What one can do now. */
  readonly action?: ReactNode;
}

/** A page that has nothing but a few words to say. */
export function MessagePage({ image, title, children, action }: MessagePageProps) {
  return (
    <main className={styles.page}>
      {image && <img className={styles.image} src={image} alt="" />}
      <h1 className={styles.title}>{title}</h1>
      <div className={styles.text}>{children}</div>
      {action}
    </main>
  );
}
