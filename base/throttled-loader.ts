import { isRecent } from "./is-recent";
import { singleFlight } from "./single-flight";

export interface LoadOptions {
  /** Runs also after a success, because the user asks for it. */
  readonly force?: boolean;
}

/**
 * Wraps a loader that yields true when it succeeded: it doesn't run again by itself until `intervalMs` after a success,
 * and at once after a failure. Calls that overlap share one run, and none of them fails: they answer the failure, if
 * there was one.
 */
export function createThrottledLoader(
  load: () => Promise<unknown>,
  intervalMs = 300_000,
  now: () => number = Date.now,
): (options?: LoadOptions) => Promise<unknown> {
  let succeededAt = -Infinity;
  const run = singleFlight(async () => {
    succeededAt = -Infinity;
    try {
      if ((await load()) === true) succeededAt = now();
      return undefined;
    } catch (error) {
      console.warn("[throttled-loader] loading failed", error);
      return error;
    }
  });
  return async ({ force = false } = {}) =>
    !force && isRecent(succeededAt, intervalMs, now()) ? undefined : run();
}
