/*
 * Checks that a drawing takes its size from its viewBox, and that a height further inside stays as
 * it is.
 */
import { expect, test } from "vitest";
import { sizedDrawing } from "./sized-drawing";

test.each([
  ["a place that is nearly 0", 'width="100%" style="" viewBox="0 9.53e-7 376.5 437.3"'],
  ["a height of its own", 'width="100%" style="" viewBox="0 -25 376.5 437.3" height="565"'],
])("a drawing with %s has the size of what is drawn", (_, attributes) => {
  const { svg, width, height } = sizedDrawing(`<svg ${attributes}><g height="5"/></svg>`, "#fff");
  // Lengths are rounded up: 376.5 gives 377 and 437.3 gives 438.
  expect([width, height]).toEqual([377, 438]);
  expect(svg).toMatch(
    /^<svg width="377" height="438" style="background: #fff; " viewBox="[^"]+"><g height="5"\/>/,
  );
});
