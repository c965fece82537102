import { deriveWritable, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import { booleanOf, numberOf, type Read, type Reader, recordReader, textOf } from "#/base/read-fields";
import type { JsonSchema } from "../model/handle-definition";
import { type UiOptions, uiOptionsOf, withUiOption } from "../model/ui-options";

const readKeywords = recordReader({
  description: textOf,
  minimum: numberOf,
  maximum: numberOf,
  exclusiveMinimum: numberOf,
  exclusiveMaximum: numberOf,
  format: textOf,
  pattern: textOf,
  minLength: numberOf,
  maxLength: numberOf,
  minItems: numberOf,
  maxItems: numberOf,
  additionalProperties: booleanOf,
});

/** What an author can set of the values that a handle takes, by the keys of its schema. */
type Settings = Read<typeof readKeywords> & Pick<UiOptions, OptionSetting>;
export type SettingName = keyof Settings;

const optionSettings = ["step", "colorType", "excludeAll"] as const;
type OptionSetting = (typeof optionSettings)[number];

/** Tells whether a setting stands among the "ui:options" of a schema, and not in the schema itself. */
export function isOptionSetting(name: SettingName): name is OptionSetting {
  return optionSettings.some((option) => option === name);
}

/** A setting as a cell over the schema; setting it to nothing removes it. */
export function schemaSetting<Name extends SettingName>(
  schema$: Writable<JsonSchema | undefined>,
  name: Name,
): Writable<Settings[Name]> {
  const read: Reader<Settings> = isOptionSetting(name) ? uiOptionsOf : readKeywords;
  return deriveWritable(
    () => read(schema$.value)?.[name],
    (value) => {
      if (isOptionSetting(name)) return schema$.set(withUiOption(schema$.peek(), name, value));
      const { [name]: _, ...others } = schema$.peek() ?? {};
      schema$.set(value === undefined ? others : { ...schema$.peek(), [name]: value });
    },
    equalData,
  );
}
