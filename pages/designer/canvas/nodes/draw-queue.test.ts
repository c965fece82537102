/*
 * Runs the queue on fake timers, with a cell of letters as the view: an item is in sight while the
 * text contains its letter.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { DrawQueue } from "./draw-queue";

beforeEach(() => void vi.useFakeTimers());

test("what has come into sight is drawn piece by piece once the view rests, but not what has left it", () => {
  const seen$ = cell("");
  const queue = new DrawQueue<string>({
    followView: (onMove) => seen$.subscribe(onMove),
    isInSight: (name) => seen$.peek().includes(name),
  });
  const drawn: string[] = [];
  const add = (name: string) => queue.add(name, () => drawn.push(name));
  const [, leave] = ["a", "b", "c", "d"].map(add);
  vi.runAllTimers();
  // Each move comes 50 ms after the last, less than the 80 of rest, so the wait starts over every
  // time.
  for (const seen of ["a", "ab", "abc", "bc", "abc"]) {
    seen$.set(seen);
    vi.advanceTimersByTime(50);
  }
  expect(drawn).toEqual([]);
  leave!();
  // 50 and 30 make the 80 ms.
  vi.advanceTimersByTime(30);
  expect(drawn).toEqual(["a"]);
  vi.runAllTimers();
  expect(drawn).toEqual(["a", "c"]);
  add("b");
  vi.runAllTimers();
  expect(drawn).toEqual(["a", "c", "b"]);
  seen$.set("d");
  vi.runAllTimers();
  expect(drawn).toEqual(["a", "c", "b", "d"]);
});
