/*
 * Draws the button that opens the task history, and marks it when the dashboard counts at least
 * one task. It polls for as long as it is mounted, whether the history is open or not.
 */
import { countDashboardTasks, getTaskDashboard } from "#/pages/client/cloud-tasks";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import { usePolled } from "./use-polled";
import styles from "./task-history.module.css";

interface TaskHistoryButtonProps {
  readonly isOpen: boolean;
  readonly onOpen: () => void;
}

/** Opens the user's earlier tasks. A dot tells that there are some. */
export function TaskHistoryButton({ isOpen, onOpen }: TaskHistoryButtonProps) {
  const t = useTranslate();
  const { answer: dashboard } = usePolled(getTaskDashboard);
  // No dot shows before the first answer. A later failure keeps the former answer, and the dot
  // with it.
  const hasTasks = dashboard !== undefined && countDashboardTasks(dashboard) > 0;
  return (
    <span className={styles.trigger} data-marked={hasTasks || undefined}>
      <IconButton
        label={t("try.taskHistory")}
        icon="i-hugeicons:task-daily-01"
        aria-expanded={isOpen}
        onClick={onOpen}
      />
    </span>
  );
}
