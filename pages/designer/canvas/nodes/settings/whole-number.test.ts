/*
 * Checks that decimals are cut off, the minimum itself is kept, and lower, unreadable or unsafely
 * large numbers give undefined.
 */
import { expect, test } from "vitest";
import { readWholeNumber } from "./whole-number";

test.each([
  ["1500", 0, 1500],
  ["2.7", 0, 2],
  ["0", 0, 0],
  ["0", 1, undefined],
  ["150", 1, 150],
  ["-5", 0, undefined],
  ["abc", 0, undefined],
  ["9".repeat(20), 0, undefined],
])("%s with a least of %d is set as %s", (text, min, number) => {
  expect(readWholeNumber(text, min)).toBe(number);
});
