import { trackLifetime } from "./leaks";
import type { Dispose } from "./lifetime";

/** Does something again and again, for the first time after the pause. */
export function every(pauseMs: number, work: () => void): Dispose {
  const timer = setInterval(work, pauseMs);
  const untrack = trackLifetime("A timer");
  return () => {
    untrack?.();
    clearInterval(timer);
  };
}
