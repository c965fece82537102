import clsx from "clsx";
import type { ReactNode } from "react";
import { OverlayScrollbar } from "#/pages/kit/theme/overlay-scrollbar";
import styles from "./card-page.module.css";

interface CardPageProps {
  /** What the cards are, for screen readers. */
  readonly label: string;
  /** Stands above the cards. */
  readonly head?: ReactNode;
  /** How many places to keep for cards that load. */
  readonly placeholders?: number;
  /** The cards. */
  readonly children?: ReactNode;
  /** Says why there are no cards. */
  readonly status?: ReactNode;
}

/** A page from which one picks a card. */
export function CardPage({ label, head, placeholders = 0, children, status }: CardPageProps) {
  if (status) {
    return (
      <main className={clsx(styles.page, styles.without)}>
        {head}
        <div role="alert" className={styles.status}>
          {status}
        </div>
      </main>
    );
  }
  return (
    <OverlayScrollbar className={styles.scroller}>
      <main className={styles.page}>
        {head}
        <ul
          className={styles.grid}
          role={placeholders > 0 ? "status" : undefined}
          aria-label={label}
          aria-busy={placeholders > 0}
        >
          {children}
          {Array.from({ length: placeholders }, (_, index) => (
            <li key={index} className={styles.placeholder} aria-hidden />
          ))}
        </ul>
      </main>
    </OverlayScrollbar>
  );
}
