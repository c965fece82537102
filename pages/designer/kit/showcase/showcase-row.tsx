import type { ReactNode } from "react";
import styles from "./showcase.module.css";

interface ShowcaseRowProps {
  readonly label: string;
  /** What the owner of the control has. */
  readonly value?: string | number | null | undefined;
  readonly children: ReactNode;
}

/** A control between its name and its value. */
export function ShowcaseRow({ label, value, children }: ShowcaseRowProps) {
  return (
    <div className={styles.row}>
      <span className={styles.name}>{label}</span>
      {children}
      <output className={styles.kept} aria-label={`${label}: value`}>
        {value}
      </output>
    </div>
  );
}
