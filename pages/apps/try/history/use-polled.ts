import { useCallback, useEffect, useState } from "react";
import { poll } from "#/base/poll";
import { pageSignals } from "#/pages/client/page-signals";

interface Polled<Answer> {
  /** The newest there is. */
  readonly answer?: Answer;
  /** Why there is nothing newer. */
  readonly failure?: unknown;
}

const pauseMs = 5000;

/** Asks every five seconds, as long as somebody can see the view. `ask` must stay the same function. */
export function usePolled<Answer>(
  ask: () => Promise<Answer>,
): Polled<Answer> & { readonly refresh: () => void } {
  const [news, setNews] = useState<Polled<Answer>>({});
  const [round, setRound] = useState(0);
  const refresh = useCallback(() => setRound((former) => former + 1), []);
  useEffect(() => {
    const sight = new AbortController();
    poll(ask, {
      pauseMs,
      signal: sight.signal,
      isLast: () => false,
      onAnswer: (answer) => setNews({ answer }),
      onFailure: (failure) => {
        console.warn("[task history] nothing newer can be had", failure);
        setNews((former) => ({ ...former, failure }));
      },
    }).catch(() => {}); // only being out of sight ends it
    // The network comes back also while nobody looks, as after a night.
    const comeBack = () => document.visibilityState === "visible" && refresh();
    const stops = [pageSignals.onHide(() => sight.abort()), pageSignals.onReturn(comeBack)];
    return () => {
      stops.forEach((stop) => stop());
      sight.abort();
    };
  }, [ask, round, refresh]);
  return { ...news, refresh };
}
