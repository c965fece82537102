/*
 * Checks how `firstChoices` shares its 200 places: a short group leaves room for long ones, as in
 * 90 + 20 + 90, and a 201st group shows nothing.
 */
import { expect, test } from "vitest";
import { firstChoices } from "./first-choices";

test.each([
  ["that fit", [100, 3, 90], [100, 3, 90]],
  ["of a large package, which hides no other one", [300, 20, 300], [90, 20, 90]],
  ["of more packages than fit", Array(201).fill(2), [...Array(200).fill(1), 0]],
])("a menu shows blocks %s", (_, lengths, shown) => {
  const groups = lengths.map((length) => Array.from({ length }, () => "a block"));
  expect(firstChoices(groups).shown.map(({ length }) => length)).toEqual(shown);
});
