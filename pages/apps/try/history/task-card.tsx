/*
 * Draws one task of the history as a card with its name, status, id and age, its progress while it
 * is unfinished, and a failure message if it has one. It keeps no state of its own: the parent
 * gives it the title and the buttons.
 */
import type { ReactNode } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { formatTimeFromNow } from "#/base/time-from-now";
import { isTaskUnfinished, type CloudTaskRecord } from "#/pages/client/cloud-tasks";
import { ProgressBar } from "#/pages/kit/progress-bar";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import { TaskStatusMark } from "../../task-result/task-status-mark";
import { taskBlockOf } from "./task-block";
import styles from "./task-history.module.css";

interface TaskCardProps {
  readonly task: CloudTaskRecord;
  /** The block's, where the registry knows one. */
  readonly title: string | undefined;
  /** What one can do with it. */
  readonly children: ReactNode;
}

export function TaskCard({ task, title, children }: TaskCardProps) {
  const t = useTranslate();
  const language = useLanguage();
  // `progress` and `createdAt` are compared with undefined further down, so that a progress of 0
  // still gets its bar.
  const { taskID, createdAt, progress, failedMessage, schedulerPayload } = task;
  // The first that isn't empty wins: the title, the block's name, the task's id. A task with the
  // manifest `prints::print` and no title is called `print`.
  const name = shownLine(title || taskBlockOf(task)?.blockName || taskID);
  // Empty for a task without a manifest. It is written out only beside a title, and otherwise
  // found in the tooltip.
  const manifest = shownLine(schedulerPayload.manifest ?? "");
  return (
    <article className={styles.card} aria-label={name}>
      <header>
        <strong title={manifest}>{name}</strong>
        {title && <span>({manifest})</span>}
        <TaskStatusMark status={task.status} />
      </header>
      <small>
        {t("chat.longRunningTask.taskId")}: <code>{shownLine(taskID)}</code>
      </small>
      {isTaskUnfinished(task) && progress !== undefined && <ProgressBar label={name} percent={progress} />}
      {failedMessage && (
        <p title={shownLine(failedMessage)}>
          {t("error")}: {shownLine(failedMessage)}
        </p>
      )}
      <footer>
        <small>{createdAt === undefined ? "--" : formatTimeFromNow(createdAt, language)}</small>
        {children}
      </footer>
    </article>
  );
}
