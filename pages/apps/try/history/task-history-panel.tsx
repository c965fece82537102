/*
 * Polls the tasks and the state of their queue separately, and lists the tasks in two groups,
 * unfinished and ended. A card gets its title by the task's manifest and its buttons by the task's
 * status. Switching the queue refreshes both polls, while opening a task navigates to its package
 * and closes the panel. The inputs of a task show in a dialog for as long as `inputsOf` is set.
 */
import { useState } from "react";
import { useNavigate } from "react-router";
import {
  getTaskDashboard,
  isTaskUnfinished,
  listServerlessTasks,
  taskLogsUrl,
  type CloudTaskRecord,
} from "#/pages/client/cloud-tasks";
import { failureText } from "#/pages/client/failure-text";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
import { tryPackagePath } from "#/pages/client/routes";
import { Button } from "#/pages/kit/button";
import { InSteps } from "#/pages/kit/in-steps";
import { Note } from "#/pages/kit/note";
import { Skeleton } from "#/pages/kit/skeleton";
import { useTranslate } from "#/pages/kit/use-translate";
import { PauseButton } from "./pause-button";
import { taskBlockOf } from "./task-block";
import { TaskCard } from "./task-card";
import { TaskInputs } from "./task-inputs";
import { useBlockTitles } from "./use-block-titles";
import { usePolled } from "./use-polled";
import styles from "./task-history.module.css";

/** How high a card is with what one can do with its task. */
const cardLines = 7;

/** The user's tasks: those that wait or run, and those that have ended. */
export function TaskHistoryPanel({ onClose }: { readonly onClose: () => void }) {
  const t = useTranslate();
  const navigate = useNavigate();
  // `listServerlessTasks` is passed as it is, because a function made anew at each render would
  // restart the polling each time.
  const { answer, failure, refresh } = usePolled(listServerlessTasks);
  // The tasks are there also when nobody can tell whether they are held back.
  const { answer: dashboard, refresh: refreshDashboard } = usePolled(getTaskDashboard);
  // Undefined until the dashboard has answered. No pause button is drawn then, as it couldn't tell
  // which way to switch.
  const isPaused = dashboard?.pause.paused;
  // Holds the record itself and not its id, so the dialog keeps its content when a later answer
  // brings new records.
  const [inputsOf, setInputsOf] = useState<CloudTaskRecord>();
  const tasks = answer ?? [];
  const titles = useBlockTitles(tasks);
  // Narrower than `active` below: a task that is already scheduled or running isn't counted, as it
  // no longer waits in the queue.
  const waiting = tasks.filter(({ status }) => status === "queuing");

  // The list and the paused flag come from different requests. Refreshing only one would leave the
  // other as it was until its next round.
  function refreshAll(): void {
    refresh();
    refreshDashboard();
  }

  // The button for this is drawn only where the block is known; the check makes sure of it here
  // too. `URLSearchParams` encodes the name and the id, so special characters in them can't break
  // the query.
  function open(task: CloudTaskRecord): void {
    const block = taskBlockOf(task);
    if (!block) return;
    const query = new URLSearchParams({ blockName: block.blockName, taskId: task.taskID });
    void navigate(`${tryPackagePath(block.packageName)}?${query}`);
    onClose();
  }

  // A failed task offers its logs even if its block isn't known. Any other task offers its page,
  // but only if the manifest names a block, since the address is made from that.
  const cardOf = (task: CloudTaskRecord) => (
    <TaskCard key={task.taskID} task={task} title={titles.get(task.schedulerPayload.manifest ?? "")}>
      <Button small variant="quiet" onClick={() => setInputsOf(task)}>
        {t("try.view-inputs")}
      </Button>
      {task.status === "failed" ? (
        <Button small variant="quiet" onClick={() => openInNewTab(taskLogsUrl(task.taskID))}>
          {t("try.view-logs")}
        </Button>
      ) : (
        taskBlockOf(task) && (
          <Button small variant="quiet" onClick={() => open(task)}>
            {t(task.status === "success" ? "try.view-result" : "try.go-to-task-page")}
          </Button>
        )
      )}
    </TaskCard>
  );

  // One test, used plainly here and negated below, puts each task in exactly one of the two lists.
  const active = tasks.filter(isTaskUnfinished);
  const ended = tasks.filter((task) => !isTaskUnfinished(task));
  // A paused queue also holds back applets and workflows, which aren't listed here.
  const isForgotten = isPaused === true && active.length === 0;
  // Before the first answer there is either the skeleton or a failure with a button to retry. Once
  // an answer is there, a later failure shows above the lists and doesn't replace them.
  return (
    <div className={styles.panel}>
      {failure !== undefined && (
        <Note
          tone="danger"
          action={
            <Button small onClick={refresh}>
              {t("retry")}
            </Button>
          }
        >
          {failureText(failure, t)}
        </Note>
      )}
      {!answer && failure === undefined && <Skeleton lines={8} />}
      {answer && (
        <>
          <h3>
            {t("try.running-tasks")} <span>{active.length}</span>
            {isPaused !== undefined && (waiting.length > 0 || isForgotten) && (
              <PauseButton isPaused={isPaused} waiting={waiting.length} onChange={refreshAll} />
            )}
          </h3>
          {active.length === 0 && <p>{t("try.no-running-tasks")}</p>}
          <InSteps items={active} draw={cardOf} lines={cardLines} />
          <h3>
            {t("try.completed-tasks")} <span>{ended.length}</span>
          </h3>
          {ended.length === 0 && <p>{t("try.no-history")}</p>}
          <InSteps items={ended} draw={cardOf} lines={cardLines} />
        </>
      )}
      {inputsOf && <TaskInputs task={inputsOf} onClose={() => setInputsOf(undefined)} />}
    </div>
  );
}
