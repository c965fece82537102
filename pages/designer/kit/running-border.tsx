import type { CSSProperties } from "react";
import styles from "./running-border.module.css";
import { useDebouncedValue } from "./use-debounced-value";

interface RunningBorderProps {
  readonly isRunning: boolean;
  /** How many pixels of its own a node takes for one of the screen. */
  readonly scale?: number;
  readonly variant?: "gradient" | "lines";
}

/** Moves around a node that works. What takes no time to speak of doesn't flash. */
export function RunningBorder({ isRunning, scale = 1, variant = "lines" }: RunningBorderProps) {
  if (!useDebouncedValue(isRunning, 100)) return null;
  if (variant === "gradient") {
    const style = { "--reach": `${Math.max(2, scale + 1)}px` } as CSSProperties;
    return <div className={styles.gradient} style={style} aria-hidden />;
  }
  return (
    <svg className={styles.lines} aria-hidden>
      <rect pathLength={10} />
      <rect pathLength={10} />
    </svg>
  );
}
