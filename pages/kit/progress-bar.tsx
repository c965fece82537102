import type { CSSProperties } from "react";
import styles from "./progress-bar.module.css";

interface ProgressBarProps {
  /** What goes on, for screen readers. */
  readonly label: string;
  /** From 0 to 100. Without it nobody knows how long it takes, and the bar only shows that it goes on. */
  readonly percent?: number | undefined;
  readonly hasFailed?: boolean;
}

export function ProgressBar({ label, percent, hasFailed = false }: ProgressBarProps) {
  return (
    <div
      role="progressbar"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={percent === undefined ? undefined : Math.round(percent)}
      data-failed={hasFailed || undefined}
      className={styles.track}
    >
      <div
        className={percent === undefined ? styles.passing : styles.bar}
        style={{ "--percent": `${percent}%` } as CSSProperties}
      />
    </div>
  );
}
