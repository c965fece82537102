import { useCallback, useEffect, useState } from "react";
import { poll } from "#/base/poll";

interface Polled<Answer> {
  /** The newest there is. */
  readonly answer?: Answer;
  /** Why there is nothing newer. */
  readonly failure?: unknown;
}

const pauseMs = 5000;

/** Asks every five seconds, as long as the view is there. `ask` must stay the same function. */
export function usePolled<Answer>(
  ask: () => Promise<Answer>,
): Polled<Answer> & { readonly refresh: () => void } {
  const [news, setNews] = useState<Polled<Answer>>({});
  const [round, setRound] = useState(0);
  useEffect(() => {
    const view = new AbortController();
    poll(ask, {
      pauseMs,
      signal: view.signal,
      isLast: () => false,
      onAnswer: (answer) => setNews({ answer }),
      onFailure: (failure) => {
        console.warn("[task history] nothing newer can be had", failure);
        setNews((former) => ({ ...former, failure }));
      },
    }).catch(() => {}); // only leaving the view ends it
    return () => view.abort();
  }, [ask, round]);
  const refresh = useCallback(() => setRound((former) => former + 1), []);
  return { ...news, refresh };
}
