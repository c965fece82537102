/*
 * Tables of cases for number fields: reading typed text, faults while typing, limits from a
 * schema, and steps within them.
 */
import { expect, test } from "vitest";
import { findNumberFault, numberLimits, readCount, readNumber, stepNumber } from "./number-input";

test.each([
  ["12.5", 12.5, undefined],
  [" 3 ", 3, 3],
  ["1e3", 1000, 1000],
  ["0", 0, undefined],
  ["-1", -1, undefined],
  ["", undefined, undefined],
  ["abc", undefined, undefined],
  ["Infinity", undefined, undefined],
])("%j reads as the number %j, the count from 1 on %j", (text, number, count) => {
  expect([readNumber(text), readCount(text, 1)]).toEqual([number, count]);
});

// The text is also tried with a 0 added: "1e" becomes 1e0 and passes, while "1,5" is NaN both
// ways.
test.each([
  ["", undefined, undefined],
  [" -", undefined, undefined],
  ["1e", undefined, undefined],
  ["1e300", undefined, undefined],
  ["1.", undefined, undefined],
  ["1.5", undefined, "fraction"],
  ["1,5", "text", "text"],
  ["12x.5", "text", "text"],
  ["1e400", "size", "size"],
  ["12345678901234567890", "size", "size"],
])("whoever types %j learns what is wrong with the number: %j; with the integer: %j", (text, ...faults) => {
  expect([findNumberFault(text, "number"), findNumberFault(text, "integer")]).toEqual(faults);
});

// The exclusive limit comes first, so 0 wins over a minimum of 1.
test.each([
  [{ type: "number" }, { step: 0.01 }],
  [{ type: "number", "ui:options": { step: { toString: 1 } } }, { step: 0.01 }],
  [
    { type: "integer", minimum: 1, exclusiveMinimum: 0 },
    { min: 0, step: 1 },
  ],
  [
    { type: "integer", maximum: 9, "ui:options": { step: 5 } },
    { max: 9, step: 5 },
  ],
])("a field for %j goes as far as %j", (schema, limits) => {
  expect(numberLimits(schema)).toEqual(limits);
});

// 0.1 + 0.2 gives 0.30000000000000004, which 15 digits cut to 0.3; 9 + 5 gives 14, held to 10.
test.each([
  [0.1, 0.2, {}, 0.3],
  [9, 5, { maximum: 10 }, 10],
  [0, -1, { minimum: 0 }, 0],
])("from %j a step of %j within %j leads to %j", (value, step, limits, next) => {
  // A step below 0 would give way to the default, so its sign becomes the direction.
  const schema = { ...limits, "ui:options": { step: Math.abs(step) } };
  expect(stepNumber(value, step < 0 ? -1 : 1, numberLimits(schema))).toBe(next);
});
