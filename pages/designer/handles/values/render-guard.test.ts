/*
 * Checks the limit of a render guard with a clock that the test sets by hand.
 */
import { expect, test, vi } from "vitest";
import { RenderGuard } from "./render-guard";

test("a view that is drawn without end is stopped for good, and none that is only drawn often", () => {
  vi.spyOn(console, "error").mockReturnValue();
  let now = 0;
  // Gives the answer to the last of the draws.
  const draw = (guard: RenderGuard, times: number) =>
    Array.from({ length: times }, () => guard.count("string")).at(-1);
  const guard = new RenderGuard(() => now);
  const other = new RenderGuard(() => now);
  expect([draw(guard, 1000), draw(other, 1000)]).toEqual([undefined, undefined]);
  // A thousand draws at 0 don't count against the thousand at 501, but one more at 501 is too
  // many.
  now = 501;
  expect(draw(guard, 1000)).toBeUndefined();
  expect(draw(guard, 1)).toBe("Reconciler loop too much on string");
  now = 2000;
  expect(draw(guard, 1)).toBe("Reconciler loop too much on string");
});
