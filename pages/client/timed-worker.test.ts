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
  const givenUp = AbortSignal.abort(new Error("given up"));
  const answers = await Promise.allSettled([
    worker.ask("a"),
    worker.ask("never"),
    worker.ask("b"),
    worker.ask("fail"),
    worker.ask("c", givenUp),
    worker.ask("d"),
  ]);
  worker.dispose();
  expect(
    answers.map((each) => (each.status === "fulfilled" ? each.value : (each.reason as Error).name)),
  ).toEqual(["a!", "TimeoutError", "b!", "Error", "Error", "d!"]);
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
