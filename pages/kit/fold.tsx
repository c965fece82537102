import clsx from "clsx";
import type { ComponentProps, ReactNode } from "react";
import styles from "./fold.module.css";

interface FoldProps extends ComponentProps<"details"> {
  /** Always shows; a click on it opens and closes the rest. */
  readonly head: ReactNode;
  readonly headClassName?: string;
  /** A button at the end of the head. It stands beside it, since nobody hears of a button within another. */
  readonly action: ReactNode;
}

/** A part of a list that opens below its head. */
export function Fold({ head, headClassName, action, className, children, ...details }: FoldProps) {
  return (
    <div className={clsx(styles.fold, className)}>
      <details {...details}>
        <summary className={clsx(styles.head, headClassName)}>{head}</summary>
        {children}
      </details>
      <div className={styles.action}>{action}</div>
    </div>
  );
}
