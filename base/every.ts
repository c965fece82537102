import type { Dispose } from "./lifetime";

/** Does something again and again, for the first time after the pause. */
export function every(pauseMs: number, work: () => void): Dispose {
  const timer = setInterval(work, pauseMs);
  return () => clearInterval(timer);
}
