import clsx from "clsx";
import type { ComponentProps, ReactElement, ReactNode } from "react";
import styles from "./list-row.module.css";

interface ListRowProps extends ComponentProps<"button"> {
  /** The class of an icon, or a picture. */
  readonly icon?: string | ReactElement;
  /** The row stands for what the page shows. */
  readonly current?: boolean;
  /** Marks and buttons at the end of the row. */
  readonly actions?: ReactNode;
}

/** A row of a list that leads somewhere. */
export function ListRow({ icon, current = false, actions, className, children, ...button }: ListRowProps) {
  return (
    <div className={clsx(styles.row, className)} data-current={current || undefined}>
      <button type="button" className={styles.button} aria-current={current ? "page" : undefined} {...button}>
        {typeof icon === "string" ? <i className={icon} aria-hidden /> : icon}
        <span className={styles.label}>{children}</span>
      </button>
      {actions && <div className={styles.actions}>{actions}</div>}
    </div>
  );
}
