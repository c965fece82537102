/*
 * Derives the output handles of a condition node from its cases, its fallback and one input. Every
 * output takes its kind and executor name from that input, while the type of a case depends on
 * whether its expressions prove the value null or not null.
 */
import type { ConditionExpression, ConditionHandleDef, DefaultConditionHandleDef } from "../condition";
import type { InputHandleDef, OutputHandleDef } from "../handle-definition";

/**
 * Operators taken to fail on null, whatever they compare with. "==" and "!=" are missing because
 * their answer depends on the value.
 */
const neverOnNull: readonly string[] = [
  "<",
  "<=",
  ">",
  ">=",
  "is not null",
  "is true",
  "is false",
  "contains",
  "is not empty",
  "has key",
  "has value",
  "starts with",
  "ends with",
];

/** What a condition node gives: its first input, through the output of the case that matches. */
export function conditionOutputDefs(
  cases: readonly ConditionHandleDef[] | undefined,
  fallback: DefaultConditionHandleDef | undefined,
  input: InputHandleDef | undefined,
): readonly OutputHandleDef[] | undefined {
  if (!cases && !fallback) return undefined;
  const { kind, executor_name } = input ?? {};
  const outputs: OutputHandleDef[] = (cases ?? []).map((item) => ({
    handle: item.handle,
    description: item.description,
    ...typeAfterCase(item, input),
    kind,
    executor_name,
  }));
  if (fallback) {
    const { json_schema, nullable } = input ?? {};
    // The input's fields come after the spread and so win over the fallback's own. The type isn't
    // narrowed by what the cases have already caught.
    outputs.push({ ...fallback, json_schema, kind, nullable, executor_name });
  }
  return outputs;
}

/** A case that lets only null through, or everything else, narrows the type of what comes after it. */
function typeAfterCase(
  { logical, expressions }: ConditionHandleDef,
  input: InputHandleDef | undefined,
): Pick<OutputHandleDef, "json_schema" | "nullable"> {
  if (!input || !expressions?.length) return { json_schema: {} };
  const { handle, json_schema, nullable } = input;
  if (!nullable) return { json_schema, nullable };
  // With AND one telling expression is enough, since all must hold; otherwise each must tell,
  // since any may have let the value through. For a nullable input "a", "a > 1" AND "b > 1" gives
  // nullable false, but with OR it stays nullable.
  const holds = (implies: (expression: ConditionExpression) => boolean) => {
    const test = (expression: ConditionExpression) =>
      expression.input_handle === handle && implies(expression);
    return logical === "AND" ? expressions.some(test) : expressions.every(test);
  };
  if (holds(impliesNotNull)) return { json_schema, nullable: false };
  if (holds(impliesNull)) return { json_schema: { type: "null" }, nullable: false };
  return { json_schema, nullable };
}

function impliesNotNull({ operator, value }: ConditionExpression): boolean {
  // So "== 5" rules null out and "== null" doesn't; for "!=" it is the other way round.
  if (operator === "==") return value !== null;
  return operator === "!=" ? value === null : neverOnNull.includes(operator);
}

function impliesNull({ operator, value }: ConditionExpression): boolean {
  return operator === "is null" || (operator === "==" && value === null);
}
