/*
 * Checks the rules that tie the type of an input to its operators and operands: what is offered,
 * what a new expression begins with, and how an existing one is fitted to its input.
 */
import { expect, test } from "vitest";
import type { ConditionOperator } from "../model/condition";
import {
  convertOperand,
  fitExpression,
  newExpression,
  operandTypeOf,
  operatorsFor,
} from "./condition-operators";

const input = (type: string | undefined, nullable = false) => ({
  handle: "a",
  nullable,
  json_schema: type ? { type } : {},
});

test.each([
  ["string", 8, "==", ""],
  ["number", 6, "==", 0],
  ["boolean", 4, "is true", undefined],
  ["object", 6, "has key", ""],
  ["array", 4, "contains", undefined],
  ["null", 2, "is null", undefined],
  [undefined, 20, "==", undefined],
])("an input of type %s has %i operators, the first expression is %s %j", (type, count, operator, value) => {
  expect(operatorsFor(input(type))).toHaveLength(count);
  // Being nullable adds "is null" and "is not null", except where they are there already: type
  // null has just these two, and an open type has all 20.
  expect(operatorsFor(input(type, true))).toHaveLength(type && type !== "null" ? count + 2 : count);
  expect(newExpression(input(type))).toEqual({ input_handle: "a", operator, value });
});

test.each([
  ["boolean", "<", 5, { operator: "is true" }],
  ["string", "is empty", "x", { operator: "is empty" }],
  ["number", "==", "12", { operator: "==", value: 12 }],
  ["array", "not contains", 1, { operator: "not contains", value: 1 }],
  ["string", "==", 12, { operator: "==", value: "12" }],
] as const)("for a %s, %s %j becomes %j", (type, operator, value, expression) => {
  const fitted = fitExpression(
    { input_handle: "a", operator: operator as ConditionOperator, value },
    input(type),
  );
  // Strict equality tells a missing `value` from an undefined one: "is true" takes no operand, so
  // the 5 has to be gone altogether.
  expect(fitted).toStrictEqual({ input_handle: "a", ...expression });
});

test("an operand that can't be converted says no more than it did", () => {
  expect(["abc", null, {}].map((value) => convertOperand(value, "number"))).toEqual([0, 0, 0]);
  // Only "false" and what is falsy count as false, so "no" is true.
  expect(["false", "", "no"].map((value) => convertOperand(value, "boolean"))).toEqual([false, false, true]);
  expect(operandTypeOf(undefined, "<=")).toBe("number");
});
