import type { SettingName } from "#/pages/flow/handles/schema-settings";
import { colorTypes } from "#/pages/flow/model/color-type";
import { dateFormats } from "#/pages/flow/model/date-value";
import type { WidgetKind } from "#/pages/flow/model/widget-kind";
import type { Option } from "#/pages/kit/fields/option";
import type designer from "#/texts/source/tables/designer";
import type { PlainTextKey } from "#/texts/translate";

type WidgetText<Key> = Key extends `inputHandleEditor.widget.${infer Name}` ? Name : never;

/** One thing that an author can set of the values of a kind. */
export interface SettingField {
  readonly name: SettingName;
  /** Its text is among those of the handle editor's widgets. */
  readonly label: WidgetText<PlainTextKey<typeof designer>>;
  readonly help?: SettingField["label"];
  /** How it is entered: as one of several texts, or by what it is. */
  readonly entry: "text" | "number" | "count" | "switch" | readonly Option[];
  /** A switch that is on as long as nobody has set it. */
  readonly startsOn?: true;
}

const plainOptions = (values: readonly string[]) => values.map((value) => ({ value, label: value }));

const numberFields: readonly SettingField[] = [
  { name: "step", label: "number.step", entry: "number" },
  { name: "minimum", label: "number.minimum", entry: "number" },
  { name: "maximum", label: "number.maximum", entry: "number" },
  { name: "exclusiveMinimum", label: "number.exclusiveMinimum", entry: "number" },
  { name: "exclusiveMaximum", label: "number.exclusiveMaximum", entry: "number" },
];

const textFormats = [
  { value: "email", label: "Email" },
  { value: "uri", label: "URI" },
  { value: "", label: "" },
];

const fileFields: readonly SettingField[] = [
  { name: "excludeAll", label: "file.excludeAll", help: "file.excludeAllDesc", entry: "switch" },
];

/** What can be set of each kind, beside lists of fields, options and types. */
export const settingFields: Partial<Record<WidgetKind, readonly SettingField[]>> = {
  string: [
    { name: "format", label: "string.format", entry: textFormats },
    { name: "pattern", label: "string.pattern", entry: "text" },
    { name: "minLength", label: "string.minLength", entry: "count" },
    { name: "maxLength", label: "string.maxLength", entry: "count" },
  ],
  number: numberFields,
  integer: numberFields,
  color: [{ name: "colorType", label: "color.type", entry: plainOptions(colorTypes) }],
  date: [{ name: "format", label: "date.format", entry: plainOptions(dateFormats) }],
  file: fileFields,
  save: fileFields,
  array: [
    { name: "minItems", label: "array.minItems", entry: "count" },
    { name: "maxItems", label: "array.maxItems", entry: "count" },
  ],
  object: [
    { name: "additionalProperties", label: "object.additionalProperties", entry: "switch", startsOn: true },
  ],
};
