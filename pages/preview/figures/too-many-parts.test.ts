/*
 * Checks hasTooManyParts with a hundred thousand of one thing at a time: whatever has a look of
 * its own is too much, plain points are not.
 */
import { expect, test } from "vitest";
import { hasTooManyParts } from "./too-many-parts";

const many = <Item>(item: Item) => Array.from({ length: 100_000 }, () => item);
const bar = { type: "bar", x: [1], y: [2] };

// Three full columns make 300,000 cells. In the uneven table, 1,001 columns count as 100,000 rows
// each, though nearly all hold a single value.
test.each([
  ["notes", { data: [bar], layout: { annotations: many({ text: "here" }) } }, true],
  ["maps", { data: [bar], layout: Object.fromEntries(many({}).map((map, at) => [`map${at}`, map])) }, true],
  ["traces", { data: many(bar), layout: {} }, true],
  ["frames", { data: [bar], layout: {}, frames: many({ data: [bar] }) }, true],
  [
    "cells",
    { data: [{ type: "table", cells: { values: [many("a"), many("b"), many("c")] } }], layout: {} },
    true,
  ],
  [
    "rows and a thousand short columns",
    { data: [{ type: "table", cells: { values: [many("a"), ...many(["b"]).slice(0, 1000)] } }], layout: {} },
    true,
  ],
  [
    "points",
    { data: [{ type: "scatter", x: many("2027-01-02"), y: many(1), text: many("a") }], layout: {} },
    false,
  ],
])("a chart with a hundred thousand %s", (_, figure, isUnreadable) => {
  expect(hasTooManyParts({ version: "2", figure })).toBe(isUnreadable);
});
