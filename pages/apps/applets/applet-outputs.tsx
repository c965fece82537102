/*
 * Shows the state of an applet's run: a hint before the first one, a skeleton while it starts, the
 * task while it runs and after it ends, or the reason why it was refused. Except while a run is
 * under way, a button beside it runs the applet again with its last inputs.
 */
import { failureText } from "#/pages/client/failure-text";
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { Skeleton } from "#/pages/kit/skeleton";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { TaskOutcome } from "../task-result/task-outcome";
import type { AppletStore } from "./applet-store";
import { useQuickRun } from "./use-quick-run";
import styles from "./open-applet.module.css";

/** How the last run went, and what it has brought. */
export function AppletOutputs({ applet }: { readonly applet: AppletStore }) {
  const t = useTranslate();
  const run = useValue(applet.run.state$);
  const quickRun = useQuickRun();
  // Made once for the four kinds that offer it. `lastInputs` is read at the click, so it is the
  // latest even if nothing has been rendered since.
  const again = (
    <Button icon="i-hugeicons:play" onClick={() => void quickRun(applet, applet.lastInputs)}>
      {t("applets.run")}
    </Button>
  );
  // There is no default, so a new kind of run needs a branch of its own here.
  switch (run.kind) {
    case "idle":
      return <EmptyState icon="i-hugeicons:package" title={t("applets.noOutputs")} action={again} />;
    case "starting":
      return <Skeleton lines={6} />;
    case "running":
      return <TaskOutcome taskId={run.taskId} task={run.task} />;
    // A refused run carries an error but no task, so there is no outcome to show.
    case "refused":
      return <EmptyState icon="i-hugeicons:alert-02" title={failureText(run.error, t)} action={again} />;
    case "success":
    case "failed":
      return (
        <div className={styles.form}>
          <TaskOutcome taskId={run.taskId} task={run.task} />
          <footer className={styles.actions}>{again}</footer>
        </div>
      );
  }
}
