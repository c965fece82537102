import { retry } from "#/base/retry";
import { ConsoleAPIError } from "#/pages/client/console-request";
import { RequestError } from "#/pages/client/request-error";
import { EntryNameError } from "./entry-name";
import type { Machine } from "./machine";

/** Tries until the storage has done it, or refuses it for good. All else, such as a session that has ended, takes its time. */
export async function persevere<T>(
  work: () => Promise<T>,
  { reconnect }: Pick<Machine, "reconnect">,
  signal: AbortSignal,
): Promise<T> {
  for (;;) {
    signal.throwIfAborted();
    try {
      return await retry(work, { tries: 3, pauseMs: 500, signal, retryable: (error) => !isForGood(error) });
    } catch (error) {
      signal.throwIfAborted();
      if (isForGood(error)) throw error;
      console.warn("[storage] a change waits until it can go on", error);
      await reconnect(signal);
    }
  }
}

function isForGood(error: unknown): boolean {
  if (error instanceof EntryNameError) return true;
  return error instanceof RequestError && !(error instanceof ConsoleAPIError) && !error.mayPass;
}
