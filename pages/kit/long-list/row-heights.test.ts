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
      heights.set("e", 50);
      heights.set("d", 50);
      heights.set("c", 0);
      expect(heights.sum(rows, { from: 0, to: rows.length })).toBe(300);
      const range = heights.between(rows, near, far);
      const keys = heights.slice(rows, range).map(({ key }) => key);
      if (start === "top" && keys[0]) expect(heights.placeOf(rows, keys[0])).toBe(range.from);
      if (start === "bottom" && keys[0]) expect(heights.placeOf(rows, keys[0])).toBe(range.to - 1);
      return keys.join("");
    });
    expect(seen).toEqual([shown, fromTop]);
  },
);
