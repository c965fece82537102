import type { ReactNode } from "react";
import styles from "./message-page.module.css";

interface MessagePageProps {
  readonly image?: string;
  /** The class of an icon, where there is no picture. */
  readonly icon?: string | undefined;
  readonly title: string;
  readonly children: ReactNode;
  /** What one can do now. */
  readonly action?: ReactNode;
}

/** A page that has nothing but a few words to say. */
export function MessagePage({ image, icon, title, children, action }: MessagePageProps) {
  return (
    <main className={styles.page}>
      {image && <img className={styles.image} src={image} alt="" />}
      {icon && <i className={icon} aria-hidden />}
      <h1 className={styles.title}>{title}</h1>
      <div className={styles.text}>{children}</div>
      {action}
    </main>
  );
}
