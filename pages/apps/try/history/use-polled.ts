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
  useEffect(() => {
    let asking = new AbortController();
    const follow = () => {
      asking.abort();
      asking = new AbortController();
      poll(ask, {
        pauseMs,
        signal: asking.signal,
        isLast: () => false,
        onAnswer: (answer) => setNews({ answer }),
        onFailure: (failure) => {
          console.warn("[task history] nothing newer can be had", failure);
          setNews((former) => ({ ...former, failure }));
        },
      }).catch(() => {}); // only being out of sight ends it
    };
    follow();
    const stops = [pageSignals.onHide(() => asking.abort()), pageSignals.onReturn(follow)];
    return () => {
      stops.forEach((stop) => stop());
      asking.abort();
    };
  }, [ask, round]);
  const refresh = useCallback(() => setRound((former) => former + 1), []);
  return { ...news, refresh };
}
