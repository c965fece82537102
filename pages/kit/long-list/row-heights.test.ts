/*
 * Checks the arithmetic of places and heights without drawing anything, on five rows counted once
 * from the top and once from the bottom. The first table turns distances into rows and those back
 * into places; the second follows a range into a changed list.
 */
import { expect, test } from "vitest";
import { RowHeights } from "./row-heights";

const rows = ["a", "b", "c", "d", "e"].map((key) => ({ key }));

test.each([
  { near: 0, far: 100, shown: "de", fromTop: "a" },
  { near: 0, far: 60, shown: "de", fromTop: "a" },
  { near: 50, far: 60, shown: "d", fromTop: "a" },
  { near: 160, far: 200, shown: "b", fromTop: "b" },
  { near: -500, far: 1, shown: "e", fromTop: "a" },
  { near: 900, far: 1000, shown: "", fromTop: "" },
])(
  "from $near to $far one sees $shown before the end, $fromTop after the top",
  ({ near, far, shown, fromTop }) => {
    const seen = (["bottom", "top"] as const).map((start) => {
      const heights = new RowHeights(100, start);
      // With a and b left at the guess, the sum is 100 + 100 + 0 + 50 + 50. From 50 to 60 before
      // the end, e is passed and d alone is taken.
      heights.set("e", 50);
      heights.set("d", 50);
      heights.set("c", 0);
      expect(heights.sum(rows, { from: 0, to: rows.length })).toBe(300);
      const range = heights.between(rows, near, far);
      const keys = heights.slice(rows, range).map(({ key }) => key);
      if (start === "top" && keys[0]) expect(heights.placeOf(rows, keys[0])).toBe(range.from);
      // A slice runs from above to below, so its first row has the highest place when counting
      // starts at the bottom.
      if (start === "bottom" && keys[0]) expect(heights.placeOf(rows, keys[0])).toBe(range.to - 1);
      return keys.join("");
    });
    expect(seen).toEqual([shown, fromTop]);
  },
);

test.each([
  { change: "nothing new", now: "abcde", top: 0, bottom: 0 },
  { change: "three above", now: "xyzabcde", top: 3, bottom: 0 },
  { change: "two below", now: "abcdexy", top: 0, bottom: 2 },
  { change: "the middle row replaced, one more above", now: "xabyde", top: 1, bottom: 0 },
  { change: "all others", now: "xyz", top: 0, bottom: 0 },
])(
  "with $change the drawn rows move by $top from the top, by $bottom from the end",
  ({ now, top, bottom }) => {
    const next = now.split("").map((key) => ({ key }));
    const range = { from: 1, to: 4 };
    // The middle place is 2, which is c. Where c was replaced, place 1 decides: b moves from 1 to
    // 2 from the top, d stays at 1 from the end.
    expect(new RowHeights(100, "top").wayOf(rows, next, range)).toBe(top);
    expect(new RowHeights(100, "bottom").wayOf(rows, next, range)).toBe(bottom);
  },
);
