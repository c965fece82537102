import { singleFlight } from "./single-flight";

/**
 * Wraps a loader that yields true when it succeeded: it doesn't run again until `intervalMs` after a success, and at
 * once after a failure. Calls that overlap share one run, and none of them fails.
 */
export function createThrottledLoader(
  load: () => Promise<unknown>,
  intervalMs = 300_000,
  now: () => number = Date.now,
): () => Promise<void> {
  let succeededAt: number | undefined;
  const run = singleFlight(async () => {
    const succeeded = (await load().catch(() => false)) === true;
    succeededAt = succeeded ? now() : undefined;
  });
  return async () => {
    if (succeededAt === undefined || now() - succeededAt >= intervalMs) await run();
  };
}
