import { oncePerObject } from "#/base/once-per-object";
import { fieldsOf, listOf } from "#/base/read-fields";
import type { JsonSchema } from "./handle-definition";
import { uiOptionsOf, withUiOption } from "./ui-options";
import { widgetKindOf } from "./widget-kind";

/** One of the values, or of the types, between which a schema lets people choose. */
export interface SchemaOption {
  readonly value: unknown;
  /** Empty for one that goes by its value. */
  readonly label: string;
}

/** Each item of a long list asks for all that it can be. */
const optionsIn = oncePerObject((schema: JsonSchema): readonly SchemaOption[] => {
  const { labels = [] } = uiOptionsOf(schema);
  return valuesOf(schema).map((value, index) => ({ value, label: labels[index] ?? "" }));
});

export const schemaOptionsOf = (schema: JsonSchema | undefined) => (schema ? optionsIn(schema) : []);

/** Only for a schema of a kind that has options. */
export function withSchemaOptions(schema: JsonSchema, options: readonly SchemaOption[]): JsonSchema {
  const values = options.map(({ value }) => value);
  const labels = options.map(({ label }) => label);
  const labelled = withUiOption(schema, "labels", labels.some(Boolean) ? labels : []);
  const kind = widgetKindOf(schema);
  if (kind === "multiSelect") return { ...labelled, items: { ...fieldsOf(schema.items), enum: values } };
  return { ...labelled, [kind === "select" ? "enum" : kind]: values };
}

/** Tells whether an author has yet to say between what people can choose. */
export function lacksOptions(schema: JsonSchema): boolean {
  const hasOptions = ["select", "multiSelect", "anyOf"].includes(widgetKindOf(schema));
  return hasOptions && valuesOf(schema).length === 0;
}

function valuesOf(schema: JsonSchema): readonly unknown[] {
  const kind = widgetKindOf(schema);
  if (kind === "multiSelect") return listOf(fieldsOf(schema.items).enum);
  return listOf(schema[kind === "select" ? "enum" : kind]);
}
