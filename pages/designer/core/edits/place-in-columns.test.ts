/*
 * Checks the ranks and places of a long chain with extra links, and of nodes without links.
 */
import { expect, test } from "vitest";
import { placeInColumns, ranksOf } from "./place-in-columns";

test("thousands of nodes stand in columns behind what leads to them, circles too", () => {
  const ids = Array.from({ length: 5000 }, (_, index) => `n${index}`);
  const links = ids.slice(1).map((target, index) => ({ source: ids[index]!, target }));
  const ranks = ranksOf(ids, [
    ...links,
    { source: "n4999", target: "n4000" },
    { source: "n0", target: "n9" },
  ]);
  // The link from n4999 back to n4000 doesn't count, and the shortcut from n0 doesn't pull n9
  // forward from rank 9.
  expect(ids.map((id) => ranks.get(id))).toEqual(ids.map((_, index) => index));
  const sizes = new Map(ids.map((id) => [id, { width: 100, height: 50 }]));
  // Two columns, each 100 wide with a gap of 100.
  expect(placeInColumns(sizes, ranks).get("n2")).toEqual({ x: 400, y: 0 });
  const beside = new Map(["a", "b"].map((id) => [id, { width: 100, height: 50 }]));
  expect(placeInColumns(beside, ranksOf(["a", "b"], [])).get("b")).toEqual({ x: 0, y: 100 });
});
