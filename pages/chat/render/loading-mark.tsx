/*
 * Draws three empty elements for the style sheet to shape, hidden from screen readers.
 */
import clsx from "clsx";
import styles from "./loading-mark.module.css";

/** More is on its way. */
export function LoadingMark({ className }: { readonly className?: string | undefined }) {
  return (
    <div className={clsx(styles.mark, className)} aria-hidden>
      <i />
      <i />
      <i />
    </div>
  );
}
