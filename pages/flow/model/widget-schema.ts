import { isRecord } from "#/base/is-record";
import { fieldsOf, listOf, textOf } from "#/base/read-fields";
import type { JsonSchema } from "./handle-definition";
import { isCustomWidgetSchema, type WidgetKind, widgetKindOf, widgetKinds } from "./widget-kind";

/** What a schema offers to choose from: values of a selection, or types of files. */
interface Choices {
  readonly values: readonly unknown[];
  readonly labels: readonly unknown[];
}

/**
 * A new schema of a kind. What the former one offered to choose from goes along, and so does an editor that a package
 * brings. @public
 */
export function createWidgetSchema(kind: WidgetKind, former?: JsonSchema): JsonSchema {
  const template: JsonSchema = widgetKinds[kind].template;
  const schema = isCustomWidgetSchema(former) ? { ...template, "ui:widget": former!["ui:widget"] } : template;
  const choices = former && choicesOf(former);
  return choices ? withChoices(schema, choices) : schema;
}

function choicesOf(schema: JsonSchema): Choices | undefined {
  const { labels, filters } = fieldsOf(schema["ui:options"]);
  switch (widgetKindOf(schema)) {
    case "select":
      return choicesIn(schema.enum, labels);
    case "multiSelect":
      return choicesIn(fieldsOf(schema.items).enum, labels);
    case "file":
    case "save": {
      const whole = listOf(filters).filter(isFileFilter);
      return choicesIn(
        whole.map(({ extensions }) => extensions.join(", ")),
        whole.map(({ name }) => name),
      );
    }
    default:
      return undefined;
  }
}

function choicesIn(values: unknown, labels: unknown): Choices | undefined {
  return listOf(values).length > 0 ? { values: listOf(values), labels: listOf(labels) } : undefined;
}

function withChoices(schema: JsonSchema, { values, labels }: Choices): JsonSchema {
  const withOption = (option: object) => ({
    ...schema,
    "ui:options": { ...fieldsOf(schema["ui:options"]), ...option },
  });
  switch (widgetKindOf(schema)) {
    case "select":
      return { ...withOption({ labels }), enum: values };
    case "multiSelect":
      return { ...withOption({ labels }), items: { ...fieldsOf(schema.items), enum: values } };
    case "file":
    case "save":
      return withOption({
        filters: values.map((value, index) => ({
          name: textOf(labels[index]) || String(value),
          extensions: splitExtensions(String(value)),
        })),
      });
    default:
      return schema;
  }
}

/** A type of files that a dialog offers. @public */
export interface FileFilter {
  readonly name: string;
  readonly extensions: readonly string[];
}

/** @public */
export function isFileFilter(filter: unknown): filter is FileFilter {
  return isRecord(filter) && typeof filter.name === "string" && Array.isArray(filter.extensions);
}

/** Reads "jpg, png" as people write it. @public */
export function splitExtensions(text: string): readonly string[] {
  return text.split(",").flatMap((extension) => extension.trim() || []);
}
