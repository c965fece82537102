import { deriveWritable, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import { fieldsOf, textOf } from "#/base/read-fields";
import type { JsonSchema } from "../model/handle-definition";
import { colorTypes } from "./color-type";

interface Setting<T> {
  /** What doesn't fit reads as unset. */
  readonly read: (value: unknown) => T | undefined;
  /** Stands among the "ui:options". */
  readonly isOption?: true;
}

const number: Setting<number> = { read: (value) => (typeof value === "number" ? value : undefined) };
const text: Setting<string> = { read: textOf };
const boolean: Setting<boolean> = { read: (value) => (typeof value === "boolean" ? value : undefined) };

/** What an author can set of the values that a handle takes, by the keys of its schema. */
const schemaSettings = {
  description: text,
  step: { ...number, isOption: true },
  minimum: number,
  maximum: number,
  exclusiveMinimum: number,
  exclusiveMaximum: number,
  colorType: { read: (value: unknown) => colorTypes.find((type) => type === value), isOption: true },
  format: text,
  pattern: text,
  minLength: number,
  maxLength: number,
  minItems: number,
  maxItems: number,
  additionalProperties: boolean,
  excludeAll: { ...boolean, isOption: true },
} as const satisfies Readonly<Record<string, Setting<unknown>>>;

export type SettingName = keyof typeof schemaSettings;
type SettingValue<Name extends SettingName> = ReturnType<(typeof schemaSettings)[Name]["read"]>;

/** Tells whether a setting stands among the "ui:options" of a schema, and not in the schema itself. */
export function isOptionSetting(name: SettingName): boolean {
  return "isOption" in schemaSettings[name];
}

/** A setting as a cell over the schema; setting it to nothing removes it. */
export function schemaSetting<Name extends SettingName>(
  schema$: Writable<JsonSchema | undefined>,
  name: Name,
): Writable<SettingValue<Name>> {
  const { read, isOption } = schemaSettings[name] as Setting<SettingValue<Name>>;
  const placeIn = (schema: JsonSchema | undefined) =>
    isOption ? fieldsOf(schema?.["ui:options"]) : (schema ?? {});
  return deriveWritable(
    () => read(placeIn(schema$.value)[name]) as SettingValue<Name>,
    (value) => {
      const schema = schema$.peek();
      const { [name]: _, ...others } = placeIn(schema);
      const changed = value === undefined ? others : { ...placeIn(schema), [name]: value };
      schema$.set(isOption ? { ...schema, "ui:options": changed } : changed);
    },
    equalData,
  );
}
