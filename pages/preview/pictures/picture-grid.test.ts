/*
 * Checks which common ratio gridAspectRatio picks for pictures of like, mixed and unknown sizes.
 */
import { expect, test } from "vitest";
import { gridAspectRatio } from "./picture-grid";

// Three of four at 1.75 are 75% wide ones, above the 66% needed for 4 / 3. Two at 1.5 agree but
// lie near no usual ratio, hence 1500 / 1000.
test.each([
  {
    sizes: [
      [1024, 1024],
      [1000, 1000],
    ],
    aspectRatio: "1 / 1",
  },
  {
    sizes: [
      [1792, 1024],
      [1792, 1024],
      [1792, 1024],
      [1024, 1024],
    ],
    aspectRatio: "4 / 3",
  },
  {
    sizes: [
      [1024, 1792],
      [1024, 1792],
      [1024, 1024],
    ],
    aspectRatio: "3 / 4",
  },
  { sizes: [[], []], aspectRatio: "4 / 3" },
  {
    sizes: [
      [3, 2],
      [3, 2],
    ],
    aspectRatio: "1500 / 1000",
  },
  { sizes: [[2, 1], []], aspectRatio: "16 / 9" },
])("pictures of $sizes share places of $aspectRatio", ({ sizes, aspectRatio }) => {
  const pictures = sizes.map(([width, height]) => ({ url: "", width, height }));
  expect(gridAspectRatio(pictures)).toBe(aspectRatio);
});
