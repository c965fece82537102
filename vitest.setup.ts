import { afterEach, beforeEach, expect, vi } from "vitest";
import { startLeakCheck } from "#/base/leaks";

// Whatever a test subscribes to or opens, it must end.
let endLeakCheck: () => Error[];
beforeEach(() => {
  endLeakCheck = startLeakCheck();
});
afterEach(() => {
  const left = endLeakCheck();
  expect(left, left.map((error) => error.stack).join("\n\n")).toEqual([]);
});

// What it has put in the place of something else goes with it.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});
