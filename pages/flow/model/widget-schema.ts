import { plainText } from "#/base/read-options";
import { splitExtensions } from "./file-filter";
import type { JsonSchema } from "./handle-definition";
import { type SchemaOption, schemaOptionsOf, withSchemaOptions } from "./schema-options";
import { uiOptionsOf, withUiOption } from "./ui-options";
import { isCustomWidgetSchema, type WidgetKind, widgetKindOf, widgetKinds } from "./widget-kind";

/**
 * A new schema of a kind. What the former one offered to choose from goes along, be it values or types of files, and so
 * does an editor that a package brings.
 */
export function createWidgetSchema(kind: WidgetKind, former?: JsonSchema): JsonSchema {
  const template: JsonSchema = widgetKinds[kind].template;
  const schema = isCustomWidgetSchema(former) ? { ...template, "ui:widget": former!["ui:widget"] } : template;
  const choices = former ? choicesOf(former) : [];
  return choices.length > 0 ? withChoices(schema, choices) : schema;
}

/** For an output, which has no editor. */
export function stripCustomWidget(schema: JsonSchema | undefined): JsonSchema | undefined {
  if (!schema || !isCustomWidgetSchema(schema)) return schema;
  const { "ui:widget": _widget, "ui:options": _options, ...rest } = schema;
  return rest;
}

function choicesOf(schema: JsonSchema): readonly SchemaOption[] {
  switch (widgetKindOf(schema)) {
    case "select":
    case "multiSelect":
      return schemaOptionsOf(schema);
    case "file":
    case "save":
      return (uiOptionsOf(schema).filters ?? []).map(({ name, extensions }) => ({
        value: extensions.join(", "),
        label: name,
      }));
    default:
      return [];
  }
}

function withChoices(schema: JsonSchema, choices: readonly SchemaOption[]): JsonSchema {
  switch (widgetKindOf(schema)) {
    case "select":
    case "multiSelect":
      return withSchemaOptions(schema, choices);
    case "file":
    case "save":
      return withUiOption(
        schema,
        "filters",
        choices.map(({ value, label }) => ({
          name: label || plainText(value),
          extensions: splitExtensions(plainText(value)),
        })),
      );
    default:
      return schema;
  }
}
