import { useState } from "react";
import { countDashboardTasks, getTaskDashboard } from "#/pages/client/cloud-tasks";
import { Drawer } from "#/pages/kit/drawer";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import styles from "./task-history.module.css";
import { TaskHistoryPanel } from "./task-history-panel";
import { usePolled } from "./use-polled";

/** Opens the user's earlier tasks. A dot tells that there are some. */
export function TaskHistoryButton() {
  const t = useTranslate();
  const [isOpen, setOpen] = useState(false);
  const { answer: dashboard, refresh } = usePolled(getTaskDashboard);
  const hasTasks = dashboard !== undefined && countDashboardTasks(dashboard) > 0;
  return (
    <>
      <span className={styles.trigger} data-marked={hasTasks || undefined}>
        <IconButton
          label={t("try.taskHistory")}
          icon="i-hugeicons:task-daily-01"
          aria-expanded={isOpen}
          onClick={() => setOpen(true)}
        />
      </span>
      <Drawer side="right" label={t("try.taskHistory")} open={isOpen} onClose={() => setOpen(false)}>
        <TaskHistoryPanel
          isPaused={dashboard?.pause.paused ?? false}
          onPauseChange={refresh}
          onClose={() => setOpen(false)}
        />
      </Drawer>
    </>
  );
}
