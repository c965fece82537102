import { type Sleep, sleep as realSleep } from "./sleep";

interface Growth {
  /** The pause after the first failure, in milliseconds. */
  readonly pauseMs: number;
  /** What each further pause is multiplied by. */
  readonly growth?: number;
  readonly maxPauseMs?: number;
}

interface RetryOptions extends Partial<Growth> {
  /** How often to try in all. */
  readonly tries: number;
  /** Tells whether a failure may pass; by default every one may. */
  readonly retryable?: (error: unknown) => boolean;
  /** Hears of each failure that is followed by another try. */
  readonly onRetry?: (error: unknown, attempt: number) => void;
  readonly signal?: AbortSignal;
  readonly sleep?: Sleep;
}

/** Tries until it works, with growing pauses in between; the last failure reaches the caller. */
export async function retry<T>(run: (attempt: number) => Promise<T>, options: RetryOptions): Promise<T> {
  const { tries, pauseMs = 0, retryable = () => true, onRetry, signal, sleep = realSleep } = options;
  for (let attempt = 1; ; attempt++) {
    try {
      return await run(attempt);
    } catch (error) {
      if (attempt >= tries || signal?.aborted || !retryable(error)) throw error;
      onRetry?.(error, attempt);
      if (pauseMs > 0) await sleep(growingPause(attempt, { ...options, pauseMs }), signal);
    }
  }
}

/** The pause after the given attempt, counted from 1. */
export function growingPause(
  attempt: number,
  { pauseMs, growth = 2, maxPauseMs = Infinity }: Growth,
): number {
  return Math.min(pauseMs * growth ** (attempt - 1), maxPauseMs);
}
