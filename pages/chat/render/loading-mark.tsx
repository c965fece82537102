import styles from "./loading-mark.module.css";

/** More is on its way. */
export function LoadingMark() {
  return (
    <div className={styles.mark} aria-hidden>
      <i />
      <i />
      <i />
    </div>
  );
}
