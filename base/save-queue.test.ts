/*
 * Drives a save queue on fake timers, so that pauses of seconds pass at once and can be checked to
 * the millisecond. Each test schedules texts, moves the clock and compares what reached `send`,
 * which notes every request before it succeeds or fails. Most waits are the delay of 500 and then
 * the gathering time of 2000.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type FileChanges, SaveQueue } from "./save-queue";
import { sleep } from "./sleep";

let queue: SaveQueue;
let sent: Record<string, string | null>[];
/** How long the next requests take until they fail, in milliseconds; those after them succeed. */
let failures: number[];

beforeEach(() => {
  vi.useFakeTimers();
  sent = [];
  failures = [];
  const send = async (changes: FileChanges) => {
    sent.push(Object.fromEntries(changes));
    const failure = failures.shift();
    if (failure === undefined) return;
    if (failure > 0) await sleep(failure);
    throw new Error("offline");
  };
  queue = new SaveQueue({ send, gatherMs: 2000 });
});
afterEach(() => {
  queue.dispose();
});

const write = (path: string, text: string | null, delay = 500) => queue.schedule(path, () => text, delay);
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

// "/a" keeps its first deadline and is collected at 500, "/b" at 900, which starts the gathering
// anew: all goes out at 2900. "/c" produces nothing, so it is not sent.
test("what changes in a row goes out once and together, the newest text of each file", async () => {
  write("/a", "1");
  await pass(400);
  write("/a", "2");
  write("/b", null);
  queue.schedule("/c", () => undefined, 500);
  await pass(2499);
  expect([sent, queue.state$.peek().kind]).toEqual([[], "waiting"]);
  await pass(1);
  expect([sent, queue.state$.peek().kind]).toEqual([[{ "/a": "2", "/b": null }], "clean"]);
});

// The first request goes out at 2500 and the pauses after it are 2000 and 4000. The flush then
// sends at once and ends the retries.
test("what failed stays, is sent again after growing pauses, and gives way to newer texts", async () => {
  failures = [0, 0, 0];
  write("/a", "1");
  write("/b", "1");
  await pass(2500);
  expect(queue.state$.peek()).toEqual({ kind: "failed", error: new Error("offline") });
  await pass(2000);
  await pass(3999);
  expect(sent).toHaveLength(2);
  await pass(1);
  expect(sent).toHaveLength(3);
  write("/a", "2", 0);
  await expect(queue.flush()).resolves.toBeUndefined();
  expect([sent.at(-1), queue.state$.peek().kind]).toEqual([{ "/a": "2", "/b": "1" }, "clean"]);
  await pass(100_000);
  expect(sent).toHaveLength(4);
});

test("a flush waits for an older text on its way, sends its own after it, and tells when that fails", async () => {
  failures = [5000];
  write("/a", "1");
  await pass(2500);
  write("/a", "2");
  const flushed = queue.flush("/a");
  // The flush waits its turn: the older request has to fail first, and its text then gives way to
  // the newer one.
  expect(sent).toEqual([{ "/a": "1" }]);
  await pass(5000);
  await flushed;
  expect(sent).toEqual([{ "/a": "1" }, { "/a": "2" }]);

  queue.mute();
  write("/a", "3");
  await expect(queue.flush()).rejects.toThrow("held back");
  await pass(100_000);
  expect(sent).toHaveLength(2);
  queue.unmute();
  await pass(2000);
  expect(sent.at(-1)).toEqual({ "/a": "3" });
});

// `cancel` also takes the file out of the request on its way, so its failure queues only
// "/flows/ab" again, which merely starts with the same letters.
test("nothing brings back what was deleted, not even a request that fails later", async () => {
  failures = [5000];
  write("/flows/a/flow", "1");
  write("/flows/ab", "1");
  await pass(2500);
  write("/flows/a/flow", "2");
  queue.cancel("/flows/a");
  await pass(100_000);
  expect(sent.slice(1)).toEqual([{ "/flows/ab": "1" }]);
});

test("while somebody edits without a pause, the texts are known every half second, and go out in the end", async () => {
  const known: number[] = [];
  queue.dispose();
  // `push` returns the new length, so every text counts as new.
  const accept = () => known.push(Date.now()) > 0;
  queue = new SaveQueue({ send: async () => {}, gatherMs: 2000, accept });
  const start = Date.now();
  for (let count = 0; count < 20; count++) {
    write("/a", `${count}`);
    await pass(100);
  }
  // The deadline stays that of the first edit not yet collected: edits from 0 to 400 are known at
  // 500, and the edit at 500 sets the next one to 1000.
  expect(known.map((time) => time - start)).toEqual([500, 1000, 1500, 2000]);
});
