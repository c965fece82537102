import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { DrawQueue } from "./draw-queue";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test("what has come into sight is drawn piece by piece once the view rests, but not what has left it", () => {
  const viewport$ = cell(0);
  const queue = new DrawQueue(viewport$);
  const drawn: string[] = [];
  const leave = ["a", "b", "c"].map((name) => queue.add(() => drawn.push(name)));
  for (let x = 1; x < 9; x++) {
    viewport$.set(x);
    vi.advanceTimersByTime(50);
  }
  expect(drawn).toEqual([]);
  leave[1]!();
  vi.advanceTimersByTime(30);
  expect(drawn).toEqual(["a"]);
  vi.runAllTimers();
  expect(drawn).toEqual(["a", "c"]);
  queue.add(() => drawn.push("d"));
  vi.runAllTimers();
  expect(drawn).toEqual(["a", "c", "d"]);
});
