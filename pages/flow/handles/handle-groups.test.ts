/*
 * Checks how a list of handles and headings is grouped, and how far and to which index a dragged
 * entry moves.
 */
import { expect, test } from "vitest";
import { groupHandles } from "./handle-groups";
import { dragDistance, dropIndex } from "./row-drag";

const [a, b, c, d] = ["a", "b", "c", "d"].map((name) => ({ name }));
const [x, y, z] = ["x", "y", "z"].map((name) => ({ name, isAdditional: true }));
const isAdditional = (row: object | string) => typeof row === "object" && "isAdditional" in row;

test("handles stand under the heading before them, additional ones on their own", () => {
  expect(groupHandles([a!, "G1", b!, x!, c!, "G2", d!], isAdditional)).toEqual({
    ungrouped: [a],
    groups: [
      { group: "G1", handles: [b, c] },
      { group: "G2", handles: [d] },
    ],
    additional: [x],
  });
});

// In the list a, G, b, d, x, y, z, dragging d from index 3 to G at 1 gives -2 and index 1.
// Additional handles count their index from x, so y on x gives 0, and no drop crosses from one
// kind to the other.
test.each([
  [a, d, 3, 3],
  [d, "G", -2, 1],
  ["G", a, -1, 0],
  [a, a, 0, undefined],
  [y, x, -1, 0],
  [x, z, 2, 2],
  [a, x, 0, undefined],
  [x, a, 0, undefined],
])("%j dropped on %j moves by %i, to %j", (dragged, target, distance, index) => {
  const drag = { entries: [a!, "G", b!, d!, x!, y!, z!], dragged: dragged!, target: target!, isAdditional };
  expect([dragDistance(drag), dropIndex(drag)]).toEqual([distance, index]);
});
