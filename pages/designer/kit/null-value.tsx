import styles from "./null-value.module.css";

/** Stands where a value has been left empty on purpose. */
export function NullValue() {
  return <span className={styles.null}>null</span>;
}
