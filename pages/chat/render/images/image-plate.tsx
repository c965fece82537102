import { type CSSProperties, useMemo } from "react";
import { useNow } from "#/pages/kit/use-now";
import { useTranslate } from "#/pages/kit/use-translate";
import { estimateProgress, getPendingProgressStart } from "./pending-progress";
import styles from "./image-plate.module.css";

interface ImagePlateProps {
  /** By which its progress is found again. */
  readonly progressKey: string;
  readonly durationMs?: number;
  /** The image has come. */
  readonly isComplete?: boolean;
  /** By which scripts from outside find it, and how its task stands. */
  readonly marks?: { readonly "data-testid": string; readonly "data-task-status": string };
}

/** Stands where an image will be, and tells about how far it is. */
export function ImagePlate({ progressKey, durationMs = 90_000, isComplete = false, marks }: ImagePlateProps) {
  const t = useTranslate();
  const estimate = usePendingProgress(progressKey, durationMs);
  const percent = isComplete ? 100 : estimate;
  return (
    <div className={styles.plate} data-slot-kind="pending" {...marks}>
      <i className="i-hugeicons:ai-image" aria-hidden />
      <div
        className={styles.progress}
        data-testid="connector-image-pending-progress"
        data-progress-duration-ms={durationMs}
      >
        <div
          role="progressbar"
          aria-label={t("chat.connectorAsyncAction.pendingStatus")}
          aria-valuemin={0}
          aria-valuemax={100}
          aria-valuenow={percent}
          data-progress-value={percent}
          className={styles.bar}
          style={{ "--progress": percent / 100 } as CSSProperties}
        />
        {percent}%
      </div>
    </div>
  );
}

function usePendingProgress(key: string, durationMs: number): number {
  const start = useMemo(() => getPendingProgressStart(key), [key]);
  return estimateProgress(start, useNow(1000), durationMs);
}
