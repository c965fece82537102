/*
 * Checks the verdict on crowded texts, and the work that it takes.
 */
import { expect, test } from "vitest";
import { countWork } from "#/base/count-work";
import { isFullOfFormulas } from "./formula-crowd";

// 400 formulas of 40 elements make 16,000, above the 10,000 that their 4,000 letters allow; a
// blank line adds no room.
test.each([
  ["a long blank line", `${"$a^2+b^2$ ".repeat(400)}\n${" ".repeat(200_000)}`, true],
  ["brackets that nobody closes", `${"$a^2+b^2$ ".repeat(400)}\n${"\\(\\".repeat(60_000)}`, false],
])("the page needn't wait to know whether formulas crowd a text with %s", (_, text, isFull) => {
  const workedMs = countWork();
  expect(isFullOfFormulas(text)).toBe(isFull);
  expect(workedMs()).toBeLessThan(1000);
});
