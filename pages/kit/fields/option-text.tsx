/*
 * Draws an option's icon, if it has one, and its label with the smaller hint in the same span.
 */
import type { Option } from "./option";
import styles from "./option-text.module.css";

/** An option as lists show it. */
export function OptionText({ option: { icon, label, hint } }: { readonly option: Option }) {
  return (
    <>
      {icon && <i className={icon} aria-hidden />}
      <span className={styles.text}>
        {label}
        {hint && <small className={styles.hint}>{hint}</small>}
      </span>
    </>
  );
}
