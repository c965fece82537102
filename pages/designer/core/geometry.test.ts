/*
 * Checks when rectangles overlap and which values pass as a viewport.
 */
import { expect, test } from "vitest";
import { isViewport, rectsIntersect } from "./geometry";

test.each([
  ["overlap", 5, 5, true],
  ["touch at a side", 10, 0, false],
  ["lie beside each other", 20, 5, false],
  ["lie above each other", 5, 20, false],
])("two rectangles that %s", (_case, x, y, intersect) => {
  const size = { width: 10, height: 10 };
  const [first, second] = [
    { x: 0, y: 0, ...size },
    { x, y, ...size },
  ];
  // Asked both ways round, as the order must not matter. At x = 10 the squares share an edge, and
  // 10 < 10 is false.
  expect([rectsIntersect(first, second), rectsIntersect(second, first)]).toEqual([intersect, intersect]);
});

test("a broken viewport from a file is none", () => {
  expect([{ x: 0, y: 0, zoom: 1 }, { x: 0, y: 0 }, { x: 0, y: NaN, zoom: 1 }, null].map(isViewport)).toEqual([
    true,
    false,
    false,
    false,
  ]);
});
