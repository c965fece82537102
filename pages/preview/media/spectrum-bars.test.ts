/*
 * Pins down how many bars fit a canvas, where the last one ends, and how loudness becomes height.
 */
import { expect, test } from "vitest";
import { spectrumBars } from "./spectrum-bars";

const levels = new Float32Array(204).fill(-30);

// At 200 pixels there is room for 45 bars. 204 / 45 gives 4 levels to each, which makes 51 bars,
// and the last ends beyond the edge.
test.each([
  [820, { bars: 204, lastEnd: 818.07 }],
  [420, { bars: 102, lastEnd: 410.06 }],
  [200, { bars: 51, lastEnd: 206.44 }],
])("a canvas %i pixels wide gets its bars", (width, { bars, lastEnd }) => {
  const all = spectrumBars(levels, { width, height: Math.trunc(width / 3), min: -100, max: -30 });
  const last = all.at(-1)!;
  expect([all.length, last.x + last.width]).toEqual([bars, expect.closeTo(lastEnd, 1)]);
});

test("the loudest bar reaches from margin to margin, and the quietest stays around the middle", () => {
  const place = { width: 820, height: 273, min: -100, max: -30 };
  expect(spectrumBars(levels, place)[0]).toMatchObject({ y: 10, height: 253 });
  expect(
    spectrumBars(
      levels.map(() => -100),
      place,
    )[0],
  ).toMatchObject({ y: 126.5, height: 20 });
});
