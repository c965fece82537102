import styles from "./drop-line.module.css";

/** Tells where what is dragged would come to stand. It takes no room, so nothing moves away from the pointer. */
export function DropLine() {
  return <div className={styles.line} />;
}
