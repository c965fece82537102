/*
 * Checks when endPointer answers with an arrow and where it lies, on a canvas of 900 by 600 that
 * isn't shifted.
 */
import { expect, test } from "vitest";
import { endPointer } from "./end-pointer";

const canvas = { width: 900, height: 600 };
const node = (x: number, y: number) => ({ x, y, width: 100, height: 100 });

// Far to the right, the node's middle is 4550 from that of the canvas; the border is 450 away, and
// 450 / 1.5 gives 300.
test.each([
  ["in sight", node(0, 0), 1, undefined],
  ["hardly out of it", node(920, 0), 1, undefined],
  ["far to the right", node(4950, 250), 1, { x: 300, y: 0, angle: -180 }],
  ["below", node(400, 2000), 1, { x: 0, y: 200, angle: -90 }],
  ["in sight from far away", node(4950, 250), 0.1, undefined],
  ["to the right from near", node(1950, 100), 2, { x: 300, y: 0, angle: -180 }],
])("an arrow for a node %s", (_case, box, zoom, expected) => {
  const pointer = endPointer(box, { x: 0, y: 0, zoom }, canvas);
  expect(pointer && { ...pointer, y: Math.round(pointer.y), angle: Math.round(pointer.angle) }).toEqual(
    expected,
  );
});
