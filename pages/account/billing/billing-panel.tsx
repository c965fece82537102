/*
 * Frames a titled section and shows either a skeleton or its children. Callers pass 0 lines once
 * the content is there, as a positive number hides the children. The generated id names the
 * section after its heading, and stays distinct when several panels share a page.
 */
import { type ReactNode, useId } from "react";
import { Skeleton } from "#/pages/kit/skeleton";
import styles from "./billing-panel.module.css";

interface BillingPanelProps {
  readonly title: string;
  readonly meta: string | undefined;
  /** While it loads, so many lines keep its place. */
  readonly lines: number;
  readonly children: ReactNode;
}

export function BillingPanel({ title, meta, lines, children }: BillingPanelProps) {
  const titleId = useId();
  return (
    <section className={styles.panel} aria-labelledby={titleId}>
      <header className={styles.head}>
        <h2 id={titleId}>{title}</h2>
        {meta && <span className={styles.meta}>{meta}</span>}
      </header>
      {lines > 0 ? <Skeleton lines={lines} /> : children}
    </section>
  );
}
