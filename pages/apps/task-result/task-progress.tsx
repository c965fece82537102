/*
 * Draws the view of a task that hasn't ended: a ring with a percentage, the state in words, and
 * the task's id to copy. All of it comes from the props, so the view moves on only when the parent
 * hands over a newer task.
 */
import type { CloudTaskResult } from "#/pages/client/cloud-tasks";
import { CopyButton } from "#/pages/kit/copy-button";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./task-result.module.css";

interface TaskProgressProps {
  readonly taskId: string;
  readonly task: CloudTaskResult | undefined;
}

/** A ring that fills while a task runs. */
export function TaskProgress({ taskId, task }: TaskProgressProps) {
  const t = useTranslate();
  // A task that isn't known yet or tells no progress counts as 0, and what lies outside 0 to 100
  // is cut off: 120 gives 100, -5 gives 0, 41.6 gives 42. The upper circle has a path length of
  // 100, so the number serves as its dash length without conversion.
  const percent = Math.round(Math.min(100, Math.max(0, task?.progress ?? 0)));
  // A queue may be paused for long: nothing runs then.
  const isWaiting = task?.status === "queuing";
  const state = t(isWaiting ? "try.task-status.queuing" : "try.task-running");
  return (
    <div className={styles.progress}>
      <div
        className={styles.ring}
        role="progressbar"
        aria-label={state}
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={percent}
      >
        <svg viewBox="0 0 150 150" aria-hidden>
          <circle cx="75" cy="75" r="71" />
          {percent > 0 && (
            <circle cx="75" cy="75" r="71" pathLength="100" strokeDasharray={`${percent} 100`} />
          )}
        </svg>
        <strong>{percent}%</strong>
        <span>{state}</span>
      </div>
      {!isWaiting && (
        <span>
          <i className="i-hugeicons:loading-03 is-spinning" aria-hidden /> {t("try.processing-please-wait")}
        </span>
      )}
      <span className={styles.id}>
        {t("chat.longRunningTask.taskId")}: <code>{taskId}</code>
        <CopyButton read={() => taskId} />
      </span>
    </div>
  );
}
