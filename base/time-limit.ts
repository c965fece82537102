import { noop } from "./noop";

/**
 * A signal that aborts after a time, also when only a signal that is made of several listens to it: `AbortSignal.timeout`
 * may then be forgotten, and never aborts.
 */
export function timeLimit(milliseconds: number): AbortSignal {
  const limit = AbortSignal.timeout(milliseconds);
  limit.addEventListener("abort", noop); // a signal with a listener of its own is kept
  return limit;
}
