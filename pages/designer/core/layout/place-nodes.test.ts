/*
 * Checks with plain numbers where new nodes, the ends of a flow and a single added node come to
 * stand. Each expected place follows from the usual size of 450 by 600, the gap of 150 and the
 * heights reserved for ends.
 */
import { expect, test } from "vitest";
import { freePlace, placesBeside, placesOfEnds, rowsOf } from "./place-nodes";

const small = { width: 100, height: 100 };
const at = (x: number, y: number, measured?: typeof small) => ({ position: { x, y }, measured });

test.each([
  ["an empty canvas", [], { x: 0, y: 0 }],
  ["one that was never drawn", [at(0, 0)], { x: 450, y: 0 }],
  ["a wide row", [at(0, 0, small), at(900, 0, small)], { x: 1150, y: 0 }],
  ["a high column", [at(0, 0, small), at(0, 900, small)], { x: 100, y: 400 }],
  ["nodes left of the middle", [at(-500, -300, small)], { x: -400, y: -300 }],
])("new nodes stand in a row beside %s", (_case, placed, first) => {
  // The second node is one usual width and one gap further: 450 + 150 = 600.
  expect(placesBeside(placed, 2)).toEqual([first, { x: first.x + 600, y: first.y }]);
});

test("the ends of a flow stand above its nodes, where nobody has placed them", () => {
  const nodes = [
    { x: 300, y: 500 },
    { x: 900, y: 100 },
  ];
  const placed = { x: 7, y: 7 };
  expect(placesOfEnds(nodes, [undefined, { x: -1, y: -1 }])).toEqual([
    { x: 300, y: -100 },
    { x: 1300, y: -100 },
  ]);
  // A placed end uses up no step to the right, so the other still begins at x 0.
  expect(placesOfEnds([], [placed, undefined])).toEqual([placed, { x: 0, y: -200 }]);
  // One with many inputs covers no node, nor does one that holds a long list or text.
  const inputs = [
    { handle: "names", value: Array.from({ length: 40 }, String) },
    {
      handle: "letter",
      value: "Dear Ann\n".repeat(50),
      json_schema: { type: "string", "ui:widget": "text" },
    },
    ...Array(8).fill({}),
  ];
  const height = 62 + 50 * 24 + 300;
  expect(placesOfEnds(nodes, [undefined, undefined], rowsOf(inputs))[0]!.y).toBeLessThan(100 - height);
});

test.each([
  ["free room", [at(500, 0, small), at(0, 250, small)], 0],
  ["two that stand there", [at(0, 220, small), at(50, 50, small)], 360],
])("a node that is added in %s covers no other", (_case, placed, y) => {
  // The second case lists the lower node first, but they are tried from the top: 50 + 100 + 40
  // gives 190, then 220 + 100 + 40 gives 360.
  expect(freePlace({ x: 0, y: 0 }, placed)).toEqual({ x: 0, y });
});
