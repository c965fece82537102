import type { ReactNode } from "react";
import styles from "./empty-state.module.css";

interface EmptyStateProps {
  /** The class of an icon. */
  readonly icon?: string;
  readonly title: string;
  readonly children?: ReactNode;
  /** What one can do now. */
  readonly action?: ReactNode;
}

/** Says why there is nothing to see, in the middle of where it would be. */
export function EmptyState({ icon, title, children, action }: EmptyStateProps) {
  return (
    <div className={styles.state}>
      {icon && <i className={icon} aria-hidden />}
      <h2 className={styles.title}>{title}</h2>
      {children && <div className={styles.text}>{children}</div>}
      {action && <div className={styles.action}>{action}</div>}
    </div>
  );
}
