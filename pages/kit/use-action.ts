import { useCallback, useId, useLayoutEffect, useRef, useState } from "react";
import { toast } from "./toast";
import { useIsShown } from "./use-is-shown";
import { type Report, useReport } from "./use-report";

interface Action {
  readonly isBusy: boolean;
  /**
   * While one runs, another does nothing. Answers whether the work has been done and its view is still there: whoever has
   * left a dialog meanwhile may have opened another one, which is not to close.
   */
  readonly run: Report;
}

/** For what takes a while and may fail: tells whether it runs, and says how it went. */
export function useAction(): Action {
  const report = useReport();
  const failureKey = useId();
  const [state, setState] = useState({ isBusy: false });
  const isRunning = useRef(false);
  const isShown = useIsShown();
  // Not before the page shows it: a second click may still meet a dialog that is about to close.
  useLayoutEffect(() => {
    isRunning.current = state.isBusy;
  }, [state]);
  const run = useCallback<Report>(
    async (work, texts) => {
      if (isRunning.current) return false;
      isRunning.current = true;
      setState({ isBusy: true });
      toast.close(failureKey); // it is being tried again
      const isDone = await report(work, { ...texts, failureKey });
      setState({ isBusy: false });
      return isDone && isShown();
    },
    [report, failureKey, isShown],
  );
  return { isBusy: state.isBusy, run };
}
