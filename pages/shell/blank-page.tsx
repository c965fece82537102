import styles from "./blank-page.module.css";

/** Nothing yet, but the window can be moved by it. */
export function BlankPage() {
  return <div className={styles.page} />;
}
