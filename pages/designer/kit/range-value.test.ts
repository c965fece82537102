/*
 * Checks the number rules behind the range input: decimals, fitting and progress.
 */
import { expect, test } from "vitest";
import { fitRange, formatStepNumber, rangeProgress } from "./range-value";

test.each([
  [1, 0.01, "1.00"],
  [1, 0.5, "1.0"],
  [1, 1, "1.00"],
  [1, 0.001, "1.000"],
  [1, undefined, "1.00"],
])("%d in steps of %d is written as %s", (value, step, text) => {
  expect(formatStepNumber(value, step)).toBe(text);
});

// Steps count from 0, not from min: 9 / 4 rounds to 2, which gives 8.
test.each([
  [255.4, { max: 255, step: 1 }, 255],
  [0.1 + 0.2, { step: 0.1 }, 0.3],
  [9, { min: 1, max: 10, step: 4 }, 8],
  [10, { min: 1, max: 10, step: 4 }, 10], // the nearest step is 12
  [-3, {}, 0],
  [-3, { min: -5 }, -3],
])("%d becomes a number of the range %j: %d", (value, range, expected) => {
  expect(fitRange(value, range)).toBe(expected);
});

// With min equal to max, 7 gives 2 / 0, which is cut to 1, and 5 gives 0 / 0, which is NaN and
// falls back to 0.
test.each([
  [50, 0, 200, 0.25],
  [7, 5, 5, 1],
  [5, 5, 5, 0],
  [5, 0, undefined, 0],
])("%d lies between %d and %d at %d", (value, min, max, progress) => {
  expect(rangeProgress(value, min, max)).toBe(progress);
});
