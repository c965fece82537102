import { expect, test } from "vitest";
import { countWork } from "#/base/count-work";
import { isFullOfFormulas } from "./formula-crowd";

test.each([
  ["a long blank line", `${"$a^2+b^2$ ".repeat(400)}\n${" ".repeat(200_000)}`],
])("the page needn't wait to know whether formulas crowd a text with %s", (_, text) => {
  const workedMs = countWork();
  expect(isFullOfFormulas(text)).toBe(true);
  expect(workedMs()).toBeLessThan(1000);
});
