import { isTaskUnfinished } from "#/pages/client/cloud-tasks";
import { failureText } from "#/pages/client/failure-text";
import { Button } from "#/pages/kit/button";
import { Note } from "#/pages/kit/note";
import { useCloudTask } from "#/pages/kit/use-cloud-task";
import { useTranslate } from "#/pages/kit/use-translate";
import { TaskOutcome } from "./task-outcome";
import { TaskStatusMark } from "./task-status-mark";
import styles from "./task-result.module.css";

interface CloudTaskViewProps {
  readonly taskId: string;
  readonly onBack: () => void;
}

/** It takes the place of a form that may have been much longer, and was pressed at its end. */
const bringIntoSight = (result: HTMLElement | null) => result?.scrollIntoView({ block: "nearest" });

/** Follows a task on the cloud to its end, and shows what comes of it. */
export function CloudTaskView({ taskId, onBack }: CloudTaskViewProps) {
  const t = useTranslate();
  const { result, failure } = useCloudTask(taskId);
  const isWaiting = failure === undefined && (!result || isTaskUnfinished(result));
  return (
    <section ref={bringIntoSight} className={styles.task} aria-label={t("try.result")}>
      <header className={styles.head}>
        <h3>{t("try.result")}</h3>
        {(result || isWaiting) && <TaskStatusMark status={result?.status} />}
      </header>
      {failure !== undefined && (
        <Note tone="danger">{t("try.load-result-failed", { error: failureText(failure, t) })}</Note>
      )}
      {(result || isWaiting) && <TaskOutcome taskId={taskId} task={result} />}
      <footer>
        <Button icon="i-hugeicons:arrow-left-01" disabled={isWaiting} onClick={onBack}>
          {t("back")}
        </Button>
      </footer>
    </section>
  );
}
