/*
 * Checks that the mapping and filtering functions keep the identity of an unchanged list, drop
 * marked elements and leave the input as it was.
 */
import { expect, test } from "vitest";
import { dropMarker, filterPreserving, mapPreserving } from "./preserving";

test("the same list comes back when nothing changed, and a new one from the first change on", () => {
  const list = [1, Number.NaN, 3, 0];
  expect(mapPreserving(list, (n) => n)).toBe(list);
  expect(filterPreserving(list, () => true)).toBe(list);
  expect(mapPreserving(undefined, () => 1)).toBeUndefined();

  expect(mapPreserving(list, (n, index) => (index === 1 ? dropMarker : n))).toEqual([1, 3, 0]);
  // `Object.is` tells -0 from 0, so this counts as a change.
  expect(mapPreserving(list, (n) => (n === 0 ? -0 : n))).toEqual([1, Number.NaN, 3, -0]);
  expect(mapPreserving(list, (_, index, all) => all.length - index)).toEqual([4, 3, 2, 1]);
  expect(list).toEqual([1, Number.NaN, 3, 0]);
});
