import clsx from "clsx";
import type { ReactNode } from "react";
import type { CloudTaskResult } from "#/contracts/cloud-tasks";
import { isTaskUnfinished, taskLogsUrl } from "#/pages/client/cloud-tasks";
import { CopyButton } from "#/pages/kit/copy-button";
import { useTranslate } from "#/pages/kit/use-translate";
import { WebLink } from "#/pages/preview/web-link";
import { ResultData } from "./result-data";
import { ResultFile } from "./result-file";
import { linksIn } from "./result-links";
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
  if (task.status === "failed") {
    return (
      <Panel taskId={taskId} title={t("try.task-failed")} text={task.error ?? ""} isOpen hasFailed>
        <div className={clsx(styles.text, styles.error)}>{task.error}</div>
      </Panel>
    );
  }
  const { resultData } = task;
  const links = linksIn(resultData);
  return (
    <>
      {links.map((address) => (
        <ResultFile key={address} address={address} />
      ))}
      <Panel
        taskId={taskId}
        title={t("try.response-data")}
        text={JSON.stringify(resultData ?? null, undefined, 2)}
        isOpen={links.length === 0}
      >
        <ResultData data={resultData} />
      </Panel>
    </>
  );
}

interface PanelProps {
  readonly taskId: string;
  readonly title: string;
  /** What its button copies. */
  readonly text: string;
  readonly isOpen: boolean;
  readonly hasFailed?: boolean;
  readonly children: ReactNode;
}

function Panel({ taskId, title, text, isOpen, hasFailed = false, children }: PanelProps) {
  const t = useTranslate();
  return (
    <div className={styles.panel} data-failed={hasFailed || undefined}>
      <details open={isOpen}>
        <summary>{title}</summary>
        {children}
      </details>
      <div className={styles.tools}>
        <WebLink url={taskLogsUrl(taskId)}>{t("try.view-logs")}</WebLink>
        <CopyButton read={() => text} />
      </div>
    </div>
  );
}
