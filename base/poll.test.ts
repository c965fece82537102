/*
 * Runs `poll` on scripted answers and checks the order of pauses, questions and callbacks, then
 * how an abort ends it. `play` feeds the answers one by one and returns the log with the outcome,
 * which is an answer or an error's message.
 */
import { expect, test, vi } from "vitest";
import { poll } from "./poll";

/** Polls these answers; a text is a failure. */
async function play(answers: readonly (number | string)[]) {
  const log: unknown[] = [];
  const left = [...answers];
  const ask = async () => {
    const next = left.shift()!;
    log.push(next);
    if (typeof next === "string") throw new Error(next);
    return next;
  };
  const end = await poll(ask, {
    isLast: (answer) => answer === 100,
    firstPauseMs: 7,
    pauseMs: (passed) => passed + 1,
    retryable: (error) => (error as Error).message !== "gone",
    onAnswer: (answer) => log.push(`told ${answer}`),
    sleep: async (ms) => {
      // `poll` measures the time passed with `Date.now`, so this sleep has to move the fake clock:
      // 7 ms passed give a pause of 8, then 15 give 16.
      vi.advanceTimersByTime(ms);
      log.push(`${ms} ms`);
    },
  }).catch((error: Error) => error.message);
  return [log, end];
}

test("goes on to the last answer, over failures that may pass", async () => {
  vi.useFakeTimers();
  expect(await play([10, "502", 100])).toEqual([
    ["7 ms", 10, "told 10", "8 ms", "502", "16 ms", 100, "told 100"],
    100,
  ]);
  expect((await play([10, "gone", 100]))[1]).toBe("gone");
});

test("ends in the middle of a pause or a question, and tells no late answer", async () => {
  for (const abortAt of ["pause", "question"]) {
    const aborter = new AbortController();
    const onAnswer = vi.fn();
    const ask = async () => {
      // The question still answers 1 after the abort, but `poll` checks the signal before
      // `onAnswer`, hence no call.
      if (abortAt === "question") aborter.abort(new Error("left"));
      return 1;
    };
    const end = poll(ask, { isLast: () => false, pauseMs: 60_000, onAnswer, signal: aborter.signal });
    if (abortAt === "pause") setTimeout(() => aborter.abort(new Error("left")), 1);
    await expect(end).rejects.toThrow("left");
    expect(onAnswer).toHaveBeenCalledTimes(abortAt === "pause" ? 1 : 0);
  }
});
