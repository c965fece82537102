import clsx from "clsx";
import type { ReactNode } from "react";
import styles from "./overlay-scrollbar.module.css";

interface OverlayScrollbarProps {
  readonly className?: string | undefined;
  readonly children: ReactNode;
}

/** A scroll area with a bar that lies over its content. */
export function OverlayScrollbar({ className, children }: OverlayScrollbarProps) {
  return (
    <div className={clsx(styles.place, className)}>
      <div className={clsx(styles.scroller, styles.quiet)}>
        <div className={styles.content}>{children}</div>
      </div>
    </div>
  );
}
