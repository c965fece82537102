import { useDebouncedValue } from "./use-debounced-value";
import styles from "./running-border.module.css";

interface RunningBorderProps {
  readonly isRunning: boolean;
  readonly variant?: "gradient" | "lines";
}

/** Moves around a node that works. What takes no time to speak of doesn't flash. */
export function RunningBorder({ isRunning, variant = "lines" }: RunningBorderProps) {
  if (!useDebouncedValue(isRunning, 100)) return null;
  if (variant === "gradient") return <div className={styles.gradient} aria-hidden />;
  return (
    <svg className={styles.lines} aria-hidden>
      <rect pathLength={10} />
      <rect pathLength={10} />
    </svg>
  );
}
