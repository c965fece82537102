import { type Sleep, sleep as realSleep } from "./sleep";

export interface PollOptions<Answer> {
  /** Nothing more is asked after such an answer. */
  readonly isLast: (answer: Answer) => boolean;
  /** How long to wait after an answer, in milliseconds; it may depend on how long the polling has gone on. */
  readonly pauseMs: number | ((passedMs: number) => number);
  /** How long to wait before the first question. */
  readonly firstPauseMs?: number;
  /** Tells whether a failure may pass; by default every one may. */
  readonly retryable?: (error: unknown) => boolean;
  readonly onAnswer?: (answer: Answer) => void;
  /** Hears of each failure that is followed by another question. */
  readonly onFailure?: (error: unknown) => void;
  /** Ends it: the answer fails with the signal's reason. */
  readonly signal?: AbortSignal;
  readonly sleep?: Sleep;
}

/** Asks again and again, one question at a time, and answers the last answer. */
export async function poll<Answer>(
  ask: (signal: AbortSignal | undefined) => Promise<Answer>,
  options: PollOptions<Answer>,
): Promise<Answer> {
  const { isLast, pauseMs, retryable = () => true, signal, sleep = realSleep } = options;
  const start = Date.now();
  let pause = options.firstPauseMs ?? 0;
  for (;;) {
    if (pause > 0) await sleep(pause, signal);
    const answer = await ask(signal).then(
      (value) => ({ value }),
      (error: unknown) => {
        if (signal?.aborted || !retryable(error)) throw error;
        options.onFailure?.(error);
        return undefined;
      },
    );
    signal?.throwIfAborted();
    if (answer) {
      options.onAnswer?.(answer.value);
      if (isLast(answer.value)) return answer.value;
    }
    pause = typeof pauseMs === "number" ? pauseMs : pauseMs(Date.now() - start);
  }
}
