/*
 * Checks that telling many look-alike values apart stays cheap, measured in processor time.
 */
import { expect, test } from "vitest";
import { contentKeys } from "./content-keys";
import { countWork } from "./count-work";

test("thousands of values that differ in their middle alone get keys of their own in a moment", () => {
  // With 203 items, over the outline's limit of 100, each list is outlined by its length alone, so
  // all 3000 begin alike.
  const same = Array(101).fill(1);
  const values = Array.from({ length: 3000 }, (_, index) => [...same, index, ...same]);
  const workedMs = countWork();
  const keyOf = contentKeys();
  const keys = values.map(keyOf);
  expect(workedMs()).toBeLessThan(5000);
  expect(new Set(keys).size).toBe(values.length);
  expect(values.map((value) => keyOf(structuredClone(value)))).toEqual(keys);
});
