/*
 * Checks the longer side at the first scale and how many distinct scales remain: for 600 by 400
 * all six are capped at 1 and collapse into one.
 */
import { expect, test } from "vitest";
import { shrinkScales } from "./shrink-scales";

test.each([
  ["a photograph", { width: 4096, height: 3072 }, 2048, 6],
  ["a small picture", { width: 600, height: 400 }, 600, 1],
  ["a long screenshot", { width: 1080, height: 10_800 }, 6827, 6],
  ["what is as long as a canvas can't be", { width: 60_000, height: 900 }, 16_000, 6],
])("%s of %j is first tried with a longer side of %d pixels", (_, size, side, count) => {
  const scales = shrinkScales(size);
  expect([Math.round(scales[0]! * Math.max(size.width, size.height)), scales.length]).toEqual([side, count]);
});
