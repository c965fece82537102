export const conditionOperators = [
  "==",
  "!=",
  "<",
  "<=",
  ">",
  ">=",
  "is null",
  "is not null",
  "is true",
  "is false",
  "contains",
  "not contains",
  "is empty",
  "is not empty",
  "has key",
  "not has key",
  "has value",
  "not has value",
  "starts with",
  "ends with",
] as const;

export type ConditionOperator = (typeof conditionOperators)[number];

export interface ConditionExpression {
  readonly input_handle: string;
  readonly operator: ConditionOperator;
  /** The operand; an absent one and null differ. */
  readonly value?: unknown;
}

/** What a condition node does when no case matches. */
export interface DefaultConditionHandleDef {
  /** The output that then gets the data. */
  readonly handle: string;
  readonly description?: string;
}

/** One case of a condition node; its handle is an output of the node. */
export interface ConditionHandleDef extends DefaultConditionHandleDef {
  readonly logical?: "AND" | "OR";
  readonly expressions?: readonly ConditionExpression[];
}
