/*
 * Takes one list of expressions from empty to empty again, checking the plain cell beneath it
 * after the steps that matter.
 */
import { expect, test } from "vitest";
import { cell } from "#/base/cell";
import type { ConditionExpression } from "../model/condition";
import { ConditionExpressions } from "./condition-expressions";

test("an expression is copied, follows its input, keeps the operand that people type, and leaves no empty list", () => {
  const expressions$ = cell<readonly ConditionExpression[] | undefined>(undefined);
  const list = new ConditionExpressions(
    expressions$,
    cell([
      { handle: "city", json_schema: { type: "string" } },
      { handle: "days", json_schema: { type: "number" } },
    ]),
  );
  list.add();
  list.rows$.value[0]!.change({ value: "12" });
  list.add(0);
  // The new input expects a number, so the copied operand "12" becomes 12.
  list.rows$.value[1]!.change({ input_handle: "days" });
  expect(expressions$.value).toEqual([
    { input_handle: "city", operator: "==", value: "12" },
    { input_handle: "days", operator: "==", value: 12 },
  ]);
  list.remove(0);
  // The input isn't nullable, so "is null" is refused: the operator falls back to "==", and the
  // operand 12 stays.
  list.rows$.value[0]!.change({ operator: "is null" });
  expect(expressions$.value).toEqual([{ input_handle: "days", operator: "==", value: 12 }]);
  list.remove(0);
  expect(expressions$.value).toBeUndefined();
});
