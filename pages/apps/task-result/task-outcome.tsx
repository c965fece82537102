import clsx from "clsx";
import { isTaskUnfinished, type CloudTaskResult } from "#/pages/client/cloud-tasks";
import { useTranslate } from "#/pages/kit/use-translate";
import { TextLines } from "#/pages/preview/plain-text";
import { OutcomePanel } from "./outcome-panel";
import { RunResult } from "./run-result";
import { TaskProgress } from "./task-progress";
import styles from "./task-result.module.css";

interface TaskOutcomeProps {
  readonly taskId: string;
  /** What is known of it by now. */
  readonly task: CloudTaskResult | undefined;
}

/** How far a task is, then what it has made, or why it has failed. */
export function TaskOutcome({ taskId, task }: TaskOutcomeProps) {
  const t = useTranslate();
  if (!task || isTaskUnfinished(task)) return <TaskProgress taskId={taskId} task={task} />;
  if (task.status !== "failed") return <RunResult taskId={taskId} data={task.resultData} />;
  return (
    <OutcomePanel taskId={taskId} title={t("try.task-failed")} read={() => task.error ?? ""} isOpen hasFailed>
      <div className={clsx(styles.text, styles.error)}>
        <TextLines text={task.error ?? ""} />
      </div>
    </OutcomePanel>
  );
}
