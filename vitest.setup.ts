import { afterEach, beforeEach, expect } from "vitest";
import { startLeakCheck } from "#/base/leaks";
import { toasts$ } from "#/pages/kit/toast";

// Whatever a test subscribes to or opens, it must end.
let endLeakCheck: () => Error[];
beforeEach(() => {
  endLeakCheck = startLeakCheck();
});
afterEach(() => {
  toasts$.set([]); // the next test has the same modules
  const left = endLeakCheck();
  expect(left, left.map((error) => error.stack).join("\n\n")).toEqual([]);
});
