import { parseNumberOption } from "#/base/read-options";
import { type ConditionExpression, type ConditionOperator, conditionOperators } from "../model/condition";
import type { InputHandleDef } from "../model/handle-definition";
import { factsOf, type ValueType, widgetKindOf } from "../model/widget-kind";

/** What an operand can be. */
export type OperandType = "string" | "number" | "boolean";

interface TypeRules {
  readonly operators: readonly ConditionOperator[];
  /** What a new expression begins with. */
  readonly first: ConditionOperator;
}

const nullOperators = ["is null", "is not null"] as const;
const order = ["<", "<=", ">", ">="] as const;
const equality = ["==", "!="] as const;
const parts = ["contains", "not contains"] as const;
const ends = ["starts with", "ends with"] as const;
const emptiness = ["is empty", "is not empty"] as const;
const keys = ["has key", "not has key"] as const;

const rulesOfTypes: Readonly<Record<ValueType, TypeRules>> = {
  string: { operators: [...equality, ...parts, ...ends, ...emptiness], first: "==" },
  number: { operators: [...equality, ...order], first: "==" },
  boolean: { operators: [...equality, "is true", "is false"], first: "is true" },
  object: { operators: [...keys, "has value", "not has value", ...emptiness], first: "has key" },
  array: { operators: [...parts, ...emptiness], first: "contains" },
  null: { operators: nullOperators, first: "is null" },
};

/** The operators that can be asked of an input, in the order of their list. All, where its type is open. */
export function operatorsFor(input: InputHandleDef | undefined): readonly ConditionOperator[] {
  const type = typeOfInput(input);
  if (!type) return conditionOperators;
  const allowed: readonly string[] = [
    ...rulesOfTypes[type].operators,
    ...(input?.nullable ? nullOperators : []),
  ];
  return conditionOperators.filter((operator) => allowed.includes(operator));
}

export function takesOperand(operator: ConditionOperator): boolean {
  return !operator.startsWith("is ");
}

/** What an operand must be; nothing where there is none, or where people choose. */
export function operandTypeOf(
  input: InputHandleDef | undefined,
  operator: ConditionOperator,
): OperandType | undefined {
  const isOne = (operators: readonly string[]) => operators.includes(operator);
  if (!takesOperand(operator)) return undefined;
  switch (typeOfInput(input)) {
    case "string":
      return isOne([...equality, ...parts, ...ends]) ? "string" : undefined;
    case "number":
      return isOne([...equality, ...order]) ? "number" : undefined;
    case "boolean":
      return isOne(equality) ? "boolean" : undefined;
    case "object":
      return isOne(keys) ? "string" : undefined;
    case "array":
      return undefined;
    default:
      if (isOne(order)) return "number";
      return isOne([...parts, ...ends]) ? "string" : undefined;
  }
}

/** What edits the operand of an expression. With "choice" people say first what it is. */
export function operandEditorOf(
  input: InputHandleDef | undefined,
  operator: ConditionOperator,
): OperandType | "null" | "choice" {
  if (typeOfInput(input) === "null") return "null";
  return operandTypeOf(input, operator) ?? (operator.endsWith("has key") ? "string" : "choice");
}

/** A first expression over an input. */
export function newExpression(input: InputHandleDef | undefined): ConditionExpression {
  const operator = firstOperator(input);
  const type = operandTypeOf(input, operator);
  const value = type && { string: "", number: 0, boolean: true }[type];
  return { input_handle: input?.handle ?? "handle", operator, ...(type && { value }) };
}

/** Brings an expression in line with its input after either has changed: the operator first, then the operand. */
export function fitExpression(
  expression: ConditionExpression,
  input: InputHandleDef | undefined,
): ConditionExpression {
  const isAllowed = operatorsFor(input).includes(expression.operator);
  const operator = isAllowed ? expression.operator : firstOperator(input);
  const { value, ...others } = expression;
  if (!takesOperand(operator)) return { ...others, operator };
  const type = operandTypeOf(input, operator);
  const operand = type ? convertOperand(value, type) : value;
  return { ...others, operator, ...(operand !== undefined && { value: operand }) };
}

/** A text that is no number becomes 0, and "false" is false. */
export function convertOperand(value: unknown, type: OperandType): string | number | boolean {
  switch (type) {
    case "string":
      return typeof value === "string" ? value : value == null ? "" : (JSON.stringify(value) ?? "");
    case "number":
      return parseNumberOption(value).filter(Number.isFinite).unwrapOr(0);
    case "boolean":
      return value !== "false" && Boolean(value);
  }
}

function firstOperator(input: InputHandleDef | undefined): ConditionOperator {
  const type = typeOfInput(input);
  if (type) return rulesOfTypes[type].first;
  return input?.nullable ? "is null" : "==";
}

function typeOfInput(input: InputHandleDef | undefined): ValueType | undefined {
  return input && factsOf(widgetKindOf(input.json_schema)).valueType;
}
