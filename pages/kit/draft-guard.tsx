import { useEffect } from "react";
import { useBlocker } from "react-router";
import { openDrafts } from "./use-leave-draft";

/** Keeps the way back from taking a dialog along in which somebody has written, unless they agree. */
export function DraftGuard() {
  // Nothing else leads out of a dialog but the dialog itself, which goes on when it has done its work.
  const blocker = useBlocker(({ historyAction }) => historyAction === "POP" && openDrafts.size > 0);
  useEffect(() => {
    const discard = [...openDrafts].at(-1);
    if (blocker.state !== "blocked" || !discard) return undefined;
    let isLatest = true;
    void discard().then((isDiscarded) => {
      if (!isLatest) return;
      if (isDiscarded) blocker.proceed();
      else blocker.reset();
    });
    return () => void (isLatest = false);
  }, [blocker]);
  return null;
}
