/*
 * Checks the order in which questions are answered, and when a helper is replaced or old questions
 * are dropped. Fake helpers note what is posted to them and answer in a microtask; `never` gets no
 * answer, so that the time limit of 50 or 10 ms ends it.
 */
import { expect, test } from "vitest";
import { TimedWorker } from "./timed-worker";

test("a question that takes too long, fails or is given up leaves the next ones a new worker", async () => {
  const log: string[] = [];
  let opened = 0;
  const worker = new TimedWorker<string, string>(({ answer, fail }) => {
    const name = `worker ${++opened}`;
    return {
      post(question) {
        log.push(`${name}: ${question}`);
        if (question === "fail") fail(new Error("failed"));
        else if (question !== "never") queueMicrotask(() => answer(`${question}!`));
      },
      dispose: () => void log.push(`${name} ends`),
    };
  }, 50);
  // Aborted before its turn, "c" is rejected before a helper is opened or asked, so it appears
  // nowhere in the log.
  const givenUp = AbortSignal.abort(new Error("given up"));
  const answers = await Promise.allSettled([
    worker.ask("a"),
    worker.ask("d"),
    worker.ask("c", givenUp),
    worker.ask("fail"),
    worker.ask("b"),
    worker.ask("never"),
  ]);
  worker.dispose();
  expect(
    answers.map((each) => (each.status === "fulfilled" ? each.value : (each.reason as Error).name)),
  ).toEqual(["a!", "d!", "Error", "Error", "b!", "TimeoutError"]);
  // "a" starts at once, as nothing else is waiting; the rest are then taken from the newest back
  // to "d". The time limit ends worker 1, the failure ends worker 2, and worker 3 lives until
  // `dispose`.
  expect(log).toEqual([
    "worker 1: a",
    "worker 1: never",
    "worker 1 ends",
    "worker 2: b",
    "worker 2: fail",
    "worker 2 ends",
    "worker 3: d",
    "worker 3 ends",
  ]);
});

test("questions that take too long keep nobody waiting for ever, however many there are", async () => {
  const posted: string[] = [];
  let askedMeanwhile: Promise<string> | undefined;
  const worker = new TimedWorker<string, string>(({ answer }) => {
    return {
      post(question) {
        if (posted.push(question) === 3) askedMeanwhile = worker.ask("elsewhere");
        if (question !== "never") queueMicrotask(() => answer("now"));
      },
      dispose() {},
    };
  }, 10);
  const former = await Promise.allSettled(Array.from({ length: 50 }, () => worker.ask("never")));
  // Three questions time out, and the third lets go the 47 that were older than it. "elsewhere"
  // came during the third and survives as the fourth post; "and now" is the fifth.
  expect([await askedMeanwhile, await worker.ask("and now"), posted.length]).toEqual(["now", "now", 5]);
  expect(former.every(({ status }) => status === "rejected")).toBe(true);
  worker.dispose();
});
