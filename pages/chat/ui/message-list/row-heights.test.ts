/*
 * Checks which rows a stretch of the list touches, counted in pixels from its end.
 */
import { expect, test } from "vitest";
import { RowHeights } from "./row-heights";

const rows = ["a", "b", "c", "d", "e"].map((key) => ({ key }));

test.each([
  { near: 0, far: 100, shown: "de" },
  { near: 0, far: 60, shown: "de" },
  { near: 50, far: 60, shown: "d" },
  { near: 160, far: 161, shown: "b" },
  { near: -500, far: 1, shown: "e" },
  { near: 900, far: 1000, shown: "" },
])("from $near to $far before the end one sees $shown", ({ near, far, shown }) => {
  // From the end, e covers 0 to 50, d 50 to 100, c nothing, and the unmeasured b and a take the
  // guess, up to 200 and 300.
  const heights = new RowHeights(100);
  heights.set("e", 50);
  heights.set("d", 50);
  heights.set("c", 0);
  const { from, to } = heights.between(rows, near, far);
  const keys = rows.map(({ key }) => key);
  expect(keys.slice(rows.length - to, rows.length - from).join("")).toBe(shown);
  expect(heights.sum(rows, { from: 0, to: rows.length })).toBe(300);
});
