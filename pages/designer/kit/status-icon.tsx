import type { NodeRunStatus } from "#/pages/designer/core/run/run-status";
import styles from "./status-icon.module.css";

const icons = {
  success: "i-codicon:pass-filled",
  error: "i-codicon:error",
  running: "i-codicon:loading",
  waiting: "i-codicon:watch",
} as const;

interface StatusIconProps {
  readonly status: Exclude<NodeRunStatus, "idle">;
  /** In percent. Without it, nobody knows how long the work takes. */
  readonly progress?: number | undefined;
}

/** How a node or a slot fares. */
export function StatusIcon({ status, progress }: StatusIconProps) {
  if (status === "running" && progress !== undefined) {
    return (
      <svg className={styles.ring} viewBox="0 0 14 14" aria-hidden>
        <circle cx="7" cy="7" r="6" pathLength={100} />
        <circle cx="7" cy="7" r="6" pathLength={100} strokeDasharray={`${progress} 100`} />
      </svg>
    );
  }
  return <i className={`${icons[status]} ${styles.icon}`} data-status={status} aria-hidden />;
}
