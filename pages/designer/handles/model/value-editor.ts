import { equalData } from "#/base/equality";
import { tryStringifyJson } from "#/base/json";
import type { JsonSchema } from "#/pages/flow/model/handle-definition";
import { lacksOptions, schemaOptionsOf } from "#/pages/flow/model/schema-options";
import { factsOf, type ValueType, type WidgetKind } from "#/pages/flow/model/widget-kind";
import { canEditSchema } from "./handle-context";
import { valueTypeOf } from "./handle-error";
import type { ValueWidgetStore } from "./value-widget-store";

/** What stands in the place of a value. */
export type ValueEditor =
  | { readonly kind: "value"; readonly type: WidgetKind }
  /** The author has yet to say between what people can choose. */
  | { readonly kind: "define" }
  /** Null is allowed here; another value can be set. */
  | { readonly kind: "null" }
  /** Nothing, or something of another type, which is never converted by being shown. */
  | { readonly kind: "unset"; readonly expected: ValueType | "option" };

/** Reads cells, so derive it. */
export function valueEditorOf(store: ValueWidgetStore, isNullable: boolean): ValueEditor {
  const { context, schema$, value$, widgetType$ } = store;
  const type = widgetType$.value;
  const value = value$?.value;
  const schema = schema$.value ?? {};
  if (lacksOptions(schema) && canEditSchema(context)) return { kind: "define" };
  const expected = expectedOf(type, schema, value);
  // Without a vault there are only templates to choose from, whatever the value is.
  const isTemplate = (type === "secret" || type === "credential") && !context.vault;
  if (!expected || isTemplate) return { kind: "value", type };
  return value === null && isNullable ? { kind: "null" } : { kind: "unset", expected };
}

function expectedOf(type: WidgetKind, schema: JsonSchema, value: unknown): ValueType | "option" | undefined {
  if (type === "select") {
    const isOption = schemaOptionsOf(schema).some((option) => equalData(option.value, value));
    return isOption ? undefined : "option";
  }
  const { valueType } = factsOf(type);
  return valueType === valueTypeOf(value) ? undefined : valueType;
}

/** Where anything may stand: the kind that is edited now. It is "any" as long as there is neither a type nor a value. */
export function openKindOf({ widgetType$, value$ }: ValueWidgetStore): WidgetKind {
  const kind = widgetType$.value;
  return kind === "any" || kind === "variable" ? (valueTypeOf(value$?.value) ?? "any") : kind;
}

/** Any value as a text: itself, or JSON. @public */
export function textOfValue(value: unknown): string {
  if (value == null) return "";
  return typeof value === "string" ? value : (tryStringifyJson(value) ?? "");
}
