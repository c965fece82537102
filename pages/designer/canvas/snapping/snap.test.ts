/*
 * Runs snapTo on one dragged box among others and compares the whole result, so a line too many
 * fails as well.
 */
import { expect, test } from "vitest";
import { snapTo } from "./snap";

/**
 * Unless a row says otherwise, a right edge is at x + 100 and a bottom at y + 50.
 */
const box = (x: number, y: number, width = 100, height = 50) => ({ x, y, width, height });

// The reach is 8 and has to be undercut: 107 is 7 from the edge at 100 and moves there, while 108
// stays.
test.each([
  ["7 away from a left edge", box(107, 500), [box(100, 0)], { x: 100, y: 500 }, { vertical: 100 }],
  ["8 away from it", box(108, 500), [box(100, 0)], { x: 108, y: 500 }, {}],
  ["right beside another node", box(303, 500), [box(100, 0, 200)], { x: 300, y: 500 }, { vertical: 300 }],
  ["with its right edge at a left one", box(5, 500), [box(100, 0)], { x: 0, y: 500 }, { vertical: 100 }],
  [
    "nearer to the second of two",
    box(205, 500),
    [box(100, 0), box(202, 900, 300)],
    { x: 202, y: 500 },
    { vertical: 202 },
  ],
  ["equally near to two", box(103, 500), [box(100, 0), box(106, 0)], { x: 100, y: 500 }, { vertical: 100 }],
  ["along another's bottom", box(500, 53), [box(0, 0, 100, 100)], { x: 500, y: 50 }, { horizontal: 100 }],
  ["in a corner", box(103, 52), [box(0, 0)], { x: 100, y: 50 }, { vertical: 100, horizontal: 50 }],
])("a node %s", (_case, dragged, others, position, lines) => {
  expect(snapTo(dragged, others)).toEqual({ position, ...lines });
});
