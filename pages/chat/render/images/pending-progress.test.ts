/*
 * Checks how long the start of a bar is remembered, that windows share their starts through
 * storage, and in which range percentages and durations lie. Times are passed in as numbers, so no
 * clock has to be faked.
 */
import { expect, test, vi } from "vitest";
import { MemoryStorage } from "#/base/memory-storage";
import { estimateProgress, getPendingProgressStart, pendingProgressDurationMs } from "./pending-progress";

const day = 24 * 60 * 60 * 1000;

test("a bar goes on where it was, for a day", () => {
  expect(getPendingProgressStart("a", 1000)).toBe(1000);
  getPendingProgressStart("b", 2000);
  // An age of exactly one day is still kept; one millisecond more makes the bar begin anew.
  expect(getPendingProgressStart("a", 1000 + day)).toBe(1000);
  expect(getPendingProgressStart("a", 1001 + day)).toBe(1001 + day);
  expect(getPendingProgressStart("b", 1001 + day)).toBe(2000);
});

test("two windows show the same bar, and neither forgets those of the other", async () => {
  vi.stubGlobal("localStorage", new MemoryStorage());
  const openWindow = () => {
    // Each import after a reset gets module state of its own, so the two copies share nothing but
    // the stubbed storage.
    vi.resetModules();
    return import("./pending-progress");
  };
  const [first, second] = [await openWindow(), await openWindow()];
  first.getPendingProgressStart("a", 1000);
  expect(second.getPendingProgressStart("a", 5000)).toBe(1000);
  second.getPendingProgressStart("b", 6000);
  // The first window must read what is stored before it writes "c", or it would wipe out the "b"
  // of the second.
  first.getPendingProgressStart("c", 7000);
  const reloaded = await openWindow();
  vi.unstubAllGlobals();
  expect(["a", "b", "c"].map((key) => reloaded.getPendingProgressStart(key, 9000))).toEqual([
    1000, 6000, 7000,
  ]);
});

test.each([
  [45_000, 50],
  [95_000, 99],
  [-5, 0],
])("after %d ms of 90,000 it stands at %d %%", (passed, percent) => {
  // 95,000 of 90,000 ms would round to 106 % and is held at 99.
  expect(estimateProgress(7, 7 + passed, 90_000)).toBe(percent);
});

test("images of one batch have times of their own", () => {
  const durations = ["0", "1", "2", "3"].map((index) => pendingProgressDurationMs(`call:${index}`));
  expect(new Set(durations).size).toBeGreaterThan(1);
  for (const duration of durations) {
    expect(duration % 5000).toBe(0);
    expect(Math.min(Math.max(duration, 80_000), 120_000)).toBe(duration);
  }
});
