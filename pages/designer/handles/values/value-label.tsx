import styles from "./value-label.module.css";

/** Stands where nothing can be edited. */
export function ValueLabel({ children }: { readonly children: string }) {
  return <span className={styles.label}>{`<${children}>`}</span>;
}
