/*
 * Guards the lookbehind in the title patterns: without it each of the 100,000 blanks would start a
 * search of its own, in quadratic time.
 */
import { expect, test } from "vitest";
import { countWork } from "#/base/count-work";
import { numberedTitle, renumberedTitle } from "./node-ids";

test("a title with blanks without end gets its number at once", () => {
  const title = `A${" ".repeat(100_000)}B`;
  const workedMs = countWork();
  expect(numberedTitle(title, 2)).toBe(`${title} #2`);
  expect(renumberedTitle(`${title} #1`, 2)).toBe(`${title} #2`);
  expect(workedMs()).toBeLessThan(1500);
});
