import { expect, test, vi } from "vitest";
import { LatestRequest } from "./latest-request";
import { retry } from "./retry";
import { TaskQueue } from "./task-queue";

test("only the newest request answers, and the fate of older ones is nobody's concern", async () => {
  const latest = new LatestRequest();
  const taken: string[] = [];
  const request = (answer: string, signals: AbortSignal[] = []) =>
    latest.run(
      async (signal) => {
        signals.push(signal);
        await Promise.resolve();
        if (answer === "fails") throw new Error("offline");
        return answer;
      },
      (value) => taken.push(value),
    );
  const signals: AbortSignal[] = [];
  // Each run aborts the one before it as it starts. The failing one is no longer the newest when
  // it fails, so it answers false instead of rejecting.
  const runs = [request("old", signals), request("fails"), request("new")];
  expect(signals[0]!.aborted).toBe(true);
  expect(await Promise.all(runs)).toEqual([false, false, true]);
  await expect(request("fails")).rejects.toThrow("offline");
  const last = request("late");
  latest.dispose();
  expect([await last, await request("never"), taken]).toEqual([false, false, ["new"]]);
});

test("retries with growing pauses while a failure may pass", async () => {
  const pauses: number[] = [];
  // Attempts 1 to 4 are busy and may pass; the fifth is refused, which ends it well before the
  // nine tries.
  const run = vi.fn(async (attempt: number) => Promise.reject(new Error(attempt < 5 ? "busy" : "refused")));
  const sleep = async (ms: number) => void pauses.push(ms);
  const retryable = (error: unknown) => (error as Error).message === "busy";
  await expect(retry(run, { tries: 9, pauseMs: 100, maxPauseMs: 500, retryable, sleep })).rejects.toThrow(
    "refused",
  );
  // The fourth pause would be 100 * 2 ** 3 = 800, but the maximum cuts it to 500.
  expect(pauses).toEqual([100, 200, 400, 500]);
  await expect(retry(run, { tries: 2, sleep })).rejects.toThrow("busy");
  // Five attempts of the first call and two of the second, which stops at its own limit.
  expect(run).toHaveBeenCalledTimes(7);
});

test("a queue runs in order and as many at a time as it may; clearing fails those that wait", async () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const queue = new TaskQueue(2);
  const order: string[] = [];
  const task = (name: string) => async () => {
    order.push(`${name} starts with ${queue.activeCount} running`);
    await Promise.resolve();
    if (name === "b") throw new Error("b failed");
    return name;
  };
  const results = Promise.allSettled(["a", "b", "c"].map((name) => queue.enqueue(task(name))));
  // `size` counts only the tasks that wait, not the two that run.
  expect([queue.activeCount, queue.size]).toEqual([2, 1]);
  expect(
    (await results).map((result) => (result.status === "fulfilled" ? result.value : String(result.reason))),
  ).toEqual(["a", "Error: b failed", "c"]);
  expect(order.map((line) => line[0])).toEqual(["a", "b", "c"]);

  const single = new TaskQueue();
  const running = single.enqueue(task("d"));
  const waiting = [single.enqueue(task("e")), single.enqueue(task("f"))];
  single.clear();
  for (const each of waiting) await expect(each).rejects.toThrow("Queue cleared");
  // Clearing leaves the running task alone. The one logged error is that of "b": cleared tasks log
  // nothing.
  expect([await running, single.size, log.mock.calls.length]).toEqual(["d", 0, 1]);
});
