/*
 * Drives two loaders with a clock set by hand and scripted answers, so that freshness and rests
 * are tested without waiting. What the source was asked, or how many outcomes are left, tells
 * whether a call reached it. The steps within a test build on each other, since entries, clock and
 * outcomes carry over.
 */
import { expect, test, vi } from "vitest";
import { CachedLoader } from "./cached-loader";
import { createThrottledLoader } from "./throttled-loader";

test("answers from memory while fresh, revalidates after, and keeps the old value when that fails", async () => {
  let now = 0;
  let answer: () => Promise<string> = async () => "first";
  const asked: string[] = [];
  const loader = new CachedLoader(
    (key: string, stale?: string) => {
      asked.push(`${key} ${stale}`);
      return answer();
    },
    { freshMs: () => 10, capacity: 2, now: () => now },
  );
  // The second call comes before the first answer, so it gets the pending promise.
  expect(await Promise.all([loader.get("a"), loader.get("a")])).toEqual(["first", "first"]);
  now = 9;
  await loader.get("a");
  expect(asked).toEqual(["a undefined"]);

  // At age 10 the answer is no longer fresh. The failed load puts the former entry back, which is
  // why "first" can still be peeked.
  now = 10;
  answer = async () => Promise.reject(new Error("offline"));
  await expect(loader.get("a")).rejects.toThrow("offline");
  expect([loader.peek("a"), asked.splice(0)]).toEqual(["first", ["a undefined", "a first"]]);

  answer = async () => "second";
  // Three keys compete for two places: c pushes out a while all are loading, and the late answer
  // for a isn't stored, as its entry is gone.
  await Promise.all(["a", "b", "c"].map((key) => loader.get(key)));
  expect(["a", "b", "c"].map((key) => loader.peek(key))).toEqual([undefined, "second", "second"]);

  // The clock is set back.
  now = -1000;
  // b was stored at 10, ahead of this clock. If that counted as fresh, b would not be loaded again
  // for another 1020 ms.
  answer = async () => "third";
  expect(await loader.get("b")).toBe("third");
});

test("an answer that arrives after its key was forgotten or set is not kept", async () => {
  const loader = new CachedLoader(async (key: string) => `loaded ${key}`);
  const answers = [loader.get("a"), loader.get("b")];
  loader.forget("a");
  loader.set("b", "newer");
  expect(await Promise.all(answers)).toEqual(["loaded a", "loaded b"]);
  expect([loader.peek("a"), loader.peek("b")]).toEqual([undefined, "newer"]);
});

test("a throttled loader rests after a success unless it is forced, shares a run, and answers its failure", async () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  let now = 0;
  const outcomes: (() => unknown)[] = [
    () => false,
    () => {
      throw new Error("offline");
    },
    () => 1,
    () => true,
    () => true,
    () => true,
    () => true,
  ];
  const load = createThrottledLoader(
    async () => outcomes.shift()!(),
    100,
    () => now,
  );
  await Promise.all([load(), load()]);
  expect(outcomes.length).toBe(6);
  expect(await load()).toEqual(new Error("offline"));
  // Two of these four calls run: the outcome 1 isn't `true` and starts no rest, the next one does.
  for (let n = 0; n < 4; n++) await load();
  expect(outcomes.length).toBe(3);
  await Promise.all([load({ force: true }), load({ force: true })]);
  expect(outcomes.length).toBe(2);
  now = 100;
  await load();
  expect(outcomes.length).toBe(1);
  now = -1000; // the clock is set back
  await load();
  expect([outcomes.length, warn.mock.calls.length]).toEqual([0, 1]);
});
