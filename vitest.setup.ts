import { afterEach, beforeEach, expect } from "vitest";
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
