import {
  booleanOf,
  fieldsOf,
  listReader,
  numberOf,
  oneOf,
  otherwise,
  type Read,
  recordReader,
  textOf,
} from "#/base/read-fields";
import { parseNumberOption } from "#/base/read-options";
import { colorTypes } from "./color-type";

/** A type of files that a dialog offers. */
export interface FileFilter {
  readonly name: string;
  readonly extensions: readonly string[];
}

/** What a schema says about the editor of its values. Strangers write it, so what doesn't fit is as good as absent. */
export type UiOptions = Read<typeof readUiOptions>;
const readUiOptions = recordReader({
  /** What an editor that a package brings is called. */
  title: textOf,
  /** One for each choice, in their order. Empty for one that goes by its value. */
  labels: listReader(otherwise(textOf, "")),
  filters: listReader(readFileFilter),
  /** Only files of these types can be chosen. */
  excludeAll: booleanOf,
  colorType: oneOf(...colorTypes),
  step: (value) => numberOf(parseNumberOption(value).unwrapOr()),
  /** The one of several types that a node has chosen, which stands beside the schema, among the node's own choices. */
  selected: numberOf,
});

/** Reads those of a schema, or of what a node has chosen instead. */
export function uiOptionsOf(schema: unknown): UiOptions {
  return readUiOptions(fieldsOf(schema)["ui:options"]) ?? {};
}

/** Sets an option, or removes it. All others stay as they are written, also those that can't be read. */
export function withUiOption<Name extends keyof UiOptions, Schema extends object>(
  schema: Schema | undefined,
  name: Name,
  value: UiOptions[Name],
) {
  const options: Record<string, unknown> = { ...fieldsOf(fieldsOf(schema)["ui:options"]), [name]: value };
  if (value === undefined) delete options[name];
  return { ...schema, "ui:options": options };
}

function readFileFilter(filter: unknown): FileFilter | undefined {
  const { name, extensions } = fieldsOf(filter);
  const areTexts =
    Array.isArray(extensions) && extensions.every((extension) => typeof extension === "string");
  return typeof name === "string" && areTexts ? (filter as FileFilter) : undefined;
}
