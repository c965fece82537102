import type { ReactNode } from "react";
import { taskLogsUrl } from "#/pages/client/cloud-tasks";
import { CopyButton } from "#/pages/kit/copy-button";
import { useTranslate } from "#/pages/kit/use-translate";
import { WebLink } from "#/pages/preview/web-link";
import styles from "./task-result.module.css";

interface OutcomePanelProps {
  /** Leads to the task's logs. */
  readonly taskId?: string | undefined;
  readonly title: string;
  /** The text that its button copies. */
  readonly read: () => string;
  readonly isOpen: boolean;
  readonly hasFailed?: boolean;
  readonly children: ReactNode;
}

/** What a run has said, to be folded away and copied. */
export function OutcomePanel(props: OutcomePanelProps) {
  const { taskId, title, read, isOpen, hasFailed = false, children } = props;
  const t = useTranslate();
  return (
    <div className={styles.panel} data-failed={hasFailed || undefined}>
      <details open={isOpen}>
        <summary>{title}</summary>
        {children}
      </details>
      <div className={styles.tools}>
        {taskId && <WebLink url={taskLogsUrl(taskId)}>{t("try.view-logs")}</WebLink>}
        <CopyButton read={read} />
      </div>
    </div>
  );
}
