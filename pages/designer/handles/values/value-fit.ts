import { deepEqual } from "#/base/equality";
import { valueTypeOf } from "#/pages/designer/handles/model/handle-error";
import type { JsonSchema } from "#/pages/flow/model/handle-definition";
import { schemaOptionsOf } from "#/pages/flow/model/schema-options";
import { factsOf, type WidgetKind } from "#/pages/flow/model/widget-kind";

/** Whether the editor of a kind can show a value, and what keeps it from that. No value is changed to be shown. */
export type ValueFit = "fits" | "null" | "enumError" | "typeError";

export function valueFit(
  kind: WidgetKind,
  schema: JsonSchema,
  value: unknown,
  isNullable: boolean,
): ValueFit {
  const isNull = value === null && isNullable;
  if (kind === "select") {
    if (schemaOptionsOf(schema).some((option) => deepEqual(option.value, value))) return "fits";
    return isNull ? "null" : "enumError";
  }
  const { valueType } = factsOf(kind);
  if (!valueType || valueTypeOf(value) === valueType) return "fits";
  return isNull ? "null" : "typeError";
}
