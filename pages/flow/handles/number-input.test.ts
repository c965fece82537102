import { expect, test } from "vitest";
import { isWrongNumber, numberLimits, readCount, readNumber, stepNumber } from "./number-input";

test.each([
  ["12.5", 12.5, 12, undefined],
  [" 3 ", 3, 3, 3],
  ["-1", -1, -1, undefined],
  ["", undefined, undefined, undefined],
  ["abc", undefined, undefined, undefined],
  ["Infinity", undefined, undefined, undefined],
])("%j reads as the number %j, the integer %j, the count %j", (text, number, integer, count) => {
  expect([readNumber(text), readNumber(text, { type: "integer" }), readCount(text)]).toEqual([
    number,
    integer,
    count,
  ]);
});

test.each([
  ["", false, false],
  [" -", false, false],
  ["1e", false, false],
  ["1.", false, false],
  ["1.5", false, true],
  ["1,5", true, true],
  ["12x.5", true, true],
])("whoever types %j is told that it is no number: %j; no integer: %j", (text, number, integer) => {
  expect([isWrongNumber(text, "number"), isWrongNumber(text, "integer")]).toEqual([number, integer]);
});

test.each([
  [{ type: "number" }, { step: 0.01 }],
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

test.each([
  [0.1, 0.2, {}, 0.3],
  [9, 5, { maximum: 10 }, 10],
  [0, -1, { minimum: 0 }, 0],
])("from %j a step of %j within %j leads to %j", (value, step, limits, next) => {
  const schema = { ...limits, "ui:options": { step: Math.abs(step) } };
  expect(stepNumber(value, step < 0 ? -1 : 1, numberLimits(schema))).toBe(next);
});
