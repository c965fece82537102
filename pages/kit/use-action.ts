import { useCallback, useLayoutEffect, useRef, useState } from "react";
import { failureText } from "#/pages/client/failure-text";
import { toast } from "./toast";
import { useTranslate } from "./use-translate";

export interface ActionTexts {
  /** Is said when it has been done. */
  readonly done?: string | undefined;
  /** Is said when it has failed; by default what the failure itself has to tell. It can be made of that. */
  readonly failed?: string | ((reason: string) => string) | undefined;
}

interface Action {
  readonly isBusy: boolean;
  /** Answers whether it has been done. While one runs, another does nothing. A dialog closes as part of its work. */
  readonly run: (work: () => Promise<unknown>, texts?: ActionTexts) => Promise<boolean>;
}

/** For what takes a while and may fail: tells whether it runs, and says how it went. */
export function useAction(): Action {
  const t = useTranslate();
  const [state, setState] = useState({ isBusy: false });
  const isRunning = useRef(false);
  // Not before the page shows it: a second click may still meet a dialog that is about to close.
  useLayoutEffect(() => {
    isRunning.current = state.isBusy;
  }, [state]);
  const run = useCallback<Action["run"]>(
    async (work, { done, failed } = {}) => {
      if (isRunning.current) return false;
      isRunning.current = true;
      setState({ isBusy: true });
      try {
        await work();
        if (done) toast.success(done);
        return true;
      } catch (error) {
        console.warn("[action] it failed", error);
        toast.error(typeof failed === "string" ? failed : (failed ?? String)(failureText(error, t)));
        return false;
      } finally {
        setState({ isBusy: false });
      }
    },
    [t],
  );
  return { isBusy: state.isBusy, run };
}
