/*
 * Checks the arithmetic of turned and measured strokes on plain points, without a canvas.
 */
import { expect, test } from "vitest";
import { boundsOf, toTurns, turnStrokes } from "./mask-strokes";

test.each([
  [1, { x: 0.9, y: 0.2 }],
  [2, { x: 0.8, y: 0.9 }],
  [-1, { x: 0.1, y: 0.8 }],
  [4, { x: 0.2, y: 0.1 }],
])("a mark stays on what it marks through %d quarter turns", (quarters, { x, y }) => {
  // One quarter takes (0.2, 0.1) to (1 - 0.1, 0.2). Here -1 counts as 3, and 4 as none.
  const [stroke] = turnStrokes([{ size: 9, points: [{ x: 0.2, y: 0.1 }] }], quarters);
  expect(stroke!.points[0]!.x).toBeCloseTo(x);
  expect(stroke!.points[0]!.y).toBeCloseTo(y);
});

test("turns are counted from 0 to 3", () => {
  expect([-1, 0, 3, 4, -5].map(toTurns)).toEqual([3, 0, 3, 0, 3]);
});

test("strokes span what all their points span", () => {
  const points = [
    { x: 0.35, y: 0.2 },
    { x: 0.1, y: 0.6 },
  ];
  // Two strokes of one point each; their size of 50 adds nothing to the bounds.
  const bounds = boundsOf(points.map((point) => ({ size: 50, points: [point] })))!;
  expect(bounds).toMatchObject({ x: 0.1, y: 0.2 });
  expect(bounds.width).toBeCloseTo(0.25);
  expect(bounds.height).toBeCloseTo(0.4);
  expect(boundsOf([])).toBeUndefined();
});
