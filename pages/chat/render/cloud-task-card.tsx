/*
 * Draws the card of a tool call whose work runs as a cloud task. The call names the task and the
 * block, the task's id leads to its result or failure, and the package info gives a readable
 * title. One status is derived from result and failure, and it decides what stands below the head:
 * the id to copy when something went wrong, the progress until success, and then what the task has
 * made.
 */
import { shownLine } from "#/base/foreign-text/shown-line";
import { taskLogsUrl } from "#/pages/client/cloud-tasks";
import { CopyButton } from "#/pages/kit/copy-button";
import { ProgressBar } from "#/pages/kit/progress-bar";
import { useCloudTask } from "#/pages/kit/use-cloud-task";
import { useTranslate } from "#/pages/kit/use-translate";
import { usePackageInfo } from "#/pages/packages/use-package-info";
import { TextLines } from "#/pages/preview/plain-text";
import { WebLink } from "#/pages/preview/web-link";
import type { ToolCallBubble } from "./bubble";
import { TaskResult } from "./task-result";
import { cloudTaskOf } from "./tool-calls/tool-call-facts";
import frame from "./call-card.module.css";
import styles from "./cloud-task-card.module.css";

/**
 * A status that has no entry here gets the spinning icon instead.
 */
const icons: Readonly<Record<string, string>> = {
  success: "i-hugeicons:checkmark-circle-02",
  failed: "i-hugeicons:alert-circle",
  unknown: "i-hugeicons:alert-circle",
  created: "i-hugeicons:clock-01",
};

/** A block that runs on the cloud: how far it is, and what it has made. */
export function CloudTaskCard({ bubble }: { readonly bubble: ToolCallBubble }) {
  const t = useTranslate();
  // The card may only be drawn for a call that cloudTaskOf recognizes, since taking undefined
  // apart would throw.
  const { taskID, packageName, packageVersion, blockName } = cloudTaskOf(bubble.call)!;
  const { result, failure } = useCloudTask(taskID);
  const { info } = usePackageInfo(packageName);
  // The block's name stands in until the package info is there, and also where the title is empty.
  const title = info?.blocks.find((block) => block.blockName === blockName)?.title || shownLine(blockName);
  // A result counts before a failure. Without a result, a failure gives "unknown", and neither of
  // them gives "created".
  const status = result?.status ?? (failure === undefined ? "created" : "unknown");
  // Kept within 0 and 100, so 130 becomes 100 and -5 becomes 0. Undefined stays undefined, which
  // leaves the bar out instead of showing 0%.
  const percent = result?.progress === undefined ? undefined : Math.min(100, Math.max(0, result.progress));
  return (
    <section className={frame.card} data-testid="long-running-task-card" data-task-status={status}>
      <header className={styles.head}>
        <span className={styles.name} title={shownLine(blockName)}>
          {title}
        </span>
        <span className={styles.status} role="status">
          <i className={icons[status] ?? "i-hugeicons:loading-03 is-spinning"} aria-hidden />
          {t.find("chat.longRunningTask.status", status) ?? t("chat.longRunningTask.status.unknown")}
        </span>
        <span className={styles.package}>
          {shownLine(packageName)}@{shownLine(packageVersion)}
        </span>
      </header>
      {result?.error && (
        <div className={styles.reason}>
          <TextLines text={result.error} />
        </div>
      )}
      {(status === "failed" || status === "unknown") && (
        <div className={styles.trace}>
          <span className={styles.id} title={shownLine(taskID)}>
            {t("chat.longRunningTask.taskId")}: {shownLine(taskID)}
          </span>
          <CopyButton
            read={() => taskID}
            copied={t("chat.mcp.copy-success")}
            failed={t("chat.mcp.copy-failed")}
          />
          {status === "failed" && (
            <WebLink url={taskLogsUrl(taskID)}>{t("chat.longRunningTask.viewLogs")}</WebLink>
          )}
        </div>
      )}
      {percent !== undefined && status !== "success" && (
        <div className={styles.progress}>
          <span>{t("chat.longRunningTask.progress")}</span>
          <span>{Math.round(percent)}%</span>
          <ProgressBar label={title} percent={percent} hasFailed={status === "failed"} />
        </div>
      )}
      {status === "success" && <TaskResult data={result?.resultData} />}
    </section>
  );
}
