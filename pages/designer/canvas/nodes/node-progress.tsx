import type { CSSProperties } from "react";
import type { NodeRun } from "#/pages/designer/core/run/node-run";
import { useValue } from "#/pages/kit/use-value";
import styles from "./node-progress.module.css";

/** How far a node has come, as a line that can be seen from far away too. */
export function NodeProgress({ run }: { readonly run: NodeRun }) {
  const status = useValue(run.status$);
  const progress = useValue(run.progress$);
  if (status === "idle" || (status !== "running" && progress === undefined)) return null;
  return (
    <div
      className={styles.line}
      data-status={status}
      data-endless={progress === undefined || undefined}
      style={{ "--progress": `${progress ?? 100}%` } as CSSProperties}
      aria-hidden
    />
  );
}
