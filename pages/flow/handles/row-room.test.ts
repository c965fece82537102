/*
 * Checks that a shared budget limits how many nested rows unfold by themselves, and that people
 * can still unfold the rest later. Rows are counted by reading cells down the tree, with a clock
 * that the test moves by hand.
 */
import { expect, test } from "vitest";
import { RowRoom } from "./row-room";
import { textOfPath } from "./schema-path";
import { testHandle } from "./test-handle";
import type { ValueWidgetStore } from "./value-widget-store";

const texts = { type: "array", items: { type: "string" } };
const fields = Object.fromEntries(
  Array.from({ length: 30 }, (_, index) => [`f${index}`, { type: "string" }]),
);

/** How many rows stand below a position, as views draw them. */
function rowsBelow({ collapsed$, contents$, isExpandable$ }: ValueWidgetStore): number {
  if (collapsed$.peek() || !isExpandable$.peek()) return 0;
  const parts = contents$.peek()?.children() ?? [];
  return parts.length + parts.reduce((rows, part) => rows + rowsBelow(part), 0);
}

test.each([
  ["lists within a list", texts, Array(100).fill("a")],
  ["records within a list", { type: "object", properties: fields }, {}],
])("of thousands of %s, some hundred unfold by themselves", (_, items, item) => {
  // While the clock stands still, all parts draw on the same 250 rows.
  let now = 5000;
  using handle = testHandle({
    schema: { type: "array", items },
    value: Array(100).fill(item),
    surroundings: { rowRoom: new RowRoom(() => now) },
  });
  const { widget } = handle.row;
  // A workflow comes with its layout, which may say that all of them are unfolded.
  const unfolded = Array.from({ length: 100 }, (_, index) => [textOfPath([index]), false]);
  handle.collapsed$.set(Object.fromEntries(unfolded));
  const rows = rowsBelow(widget);
  // The outer items alone make 100, so more means that something within them unfolded. Without a
  // limit it would be 10,100 or 3,100 rows.
  expect(rows).toBeGreaterThan(100);
  expect(rows).toBeLessThan(300);

  // People unfold the others.
  now += 5000;
  const last = widget.contents$.peek()!.children().at(-1)!;
  // Still folded although the layout says otherwise, as those before it used up the room.
  expect(last.collapsed$.peek()).toBe(true);
  last.collapsed$.set(false);
  expect(rowsBelow(last)).toBeGreaterThan(20);
});
