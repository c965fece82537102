/*
 * Pauses or resumes the task queue once the user has confirmed it. The direction and the texts
 * follow from `isPaused`, which this button never changes itself: it calls `onChange` after the
 * switch, and the parent has to bring the new state.
 */
import { setTaskQueuePaused } from "#/pages/client/cloud-tasks";
import { Button } from "#/pages/kit/button";
import { confirmAction } from "#/pages/kit/confirmation";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";

interface PauseButtonProps {
  readonly isPaused: boolean;
  /** How many tasks wait in the queue. */
  readonly waiting: number;
  readonly onChange: () => void;
}

/** Holds the tasks back that wait, or lets them go on. */
export function PauseButton({ isPaused, waiting, onChange }: PauseButtonProps) {
  const t = useTranslate();
  const { isBusy, run } = useAction();
  const action = t(isPaused ? "try.resume-task" : "try.pause-task");

  function change(): void {
    const asked = t(isPaused ? "try.resume-queue-confirm" : "try.pause-queue-confirm");
    // With 3 waiting tasks their state and number are the object and the question becomes the
    // consequence; with 0 the question itself is the object.
    const question = {
      title: t(isPaused ? "try.resume-queue-title" : "try.pause-queue-title"),
      // Others may wait that aren't listed here.
      ...(waiting > 0
        ? { object: `${t("try.task-status.queuing")}: ${waiting}`, consequence: asked }
        : { object: asked }),
      action,
    };
    const done = t(isPaused ? "try.queue-resumed" : "try.queue-paused");
    void confirmAction(question, async () => {
      // Nothing is sent before the user confirms. Without a truthy result from `run` the parent
      // isn't told, so it has no cause to ask anew.
      if (await run(() => setTaskQueuePaused(!isPaused), { done })) onChange();
    });
  }

  return (
    <Button
      small
      variant="quiet"
      icon={isPaused ? "i-hugeicons:play" : "i-hugeicons:pause"}
      busy={isBusy}
      onClick={change}
    >
      {action}
    </Button>
  );
}
