import { deepEqual } from "#/base/equality";
import type { JsonSchema } from "../model/handle-definition";
import { lacksOptions, schemaOptionsOf } from "../model/schema-options";
import { factsOf, isOpenKind, type WidgetKind, widgetKindOf } from "../model/widget-kind";
import { canEditSchema } from "./handle-context";
import { valueTypeOf } from "./handle-error";
import type { ValueWidgetStore } from "./value-widget-store";

/** A position as people see it. */
export interface ShownValue {
  /** The kind that the definition demands. */
  readonly declared: WidgetKind;
  /** The kind that is edited. Where anything may stand, the value tells it; "any" while there is none. */
  readonly kind: WidgetKind;
  /** That of this kind. */
  readonly schema: JsonSchema;
  readonly value: unknown;
  readonly isNullable: boolean;
  readonly fit: ValueFit;
}

/**
 * Whether the editor of a kind can show a value, and what keeps it from that: no value is changed to be shown, and an
 * author may have yet to say between what people can choose.
 */
export type ValueFit = "fits" | "null" | "enumError" | "typeError" | "lacksOptions";

/** Reads cells, so derive it. */
export function readValue(store: ValueWidgetStore): ShownValue {
  const { context, schema$, value$ } = store;
  const own = schema$.value;
  const declared = widgetKindOf(own);
  const value = value$?.value;
  const isNullable = store.isNullable();
  const isOpen = declared === "any" || declared === "variable";
  const { kind, schema } = isOpen ? chosenType(store, value) : { kind: declared, schema: own! };
  // Without a vault there are only templates to choose from, whatever the value is.
  const isTemplate = (kind === "secret" || kind === "credential") && !context.vault;
  const needsOptions = canEditSchema(context) && lacksOptions(schema);
  const fit = needsOptions ? "lacksOptions" : isTemplate ? "fits" : fitOf(kind, schema, value, isNullable);
  return { declared, kind, schema, value, isNullable, fit };
}

/** What the node has chosen where anything may stand, or else what the value is. */
function chosenType(store: ValueWidgetStore, value: unknown): Pick<ShownValue, "kind" | "schema"> {
  const chosen = store.readKind();
  const kind = isOpenKind(chosen) ? (valueTypeOf(value) ?? "any") : chosen;
  const schema = store.overrideSchema$.value?.schema;
  return { kind, schema: schema && widgetKindOf(schema) === kind ? schema : factsOf(kind).template };
}

function fitOf(kind: WidgetKind, schema: JsonSchema, value: unknown, isNullable: boolean): ValueFit {
  const isNull = value === null && isNullable;
  if (kind === "select") {
    if (schemaOptionsOf(schema).some((option) => deepEqual(option.value, value))) return "fits";
    return isNull ? "null" : "enumError";
  }
  const { valueType } = factsOf(kind);
  if (!valueType || valueTypeOf(value) === valueType) return "fits";
  return isNull ? "null" : "typeError";
}
