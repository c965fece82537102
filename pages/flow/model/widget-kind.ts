import { isRecord } from "#/base/is-record";
import { fieldsOf, listOf } from "#/base/read-fields";
import { USER_STORAGE_PATH } from "#/pages/client/workspace-paths";
import { dateFormatOf, formatDateValue, isDateFormat } from "./date-value";
import type { JsonSchema } from "./handle-definition";
import { uiOptionsOf } from "./ui-options";

/** The type of a value that is stored as JSON. */
export type ValueType = "string" | "number" | "boolean" | "object" | "array" | "null";

interface WidgetKindFacts {
  readonly icon: string;
  /** What a new schema of the kind begins as. */
  readonly template: JsonSchema;
  /** What a value must be; nothing where every type may stand. */
  readonly valueType?: ValueType;
  /** What a value begins as; without it, a value begins unset. */
  readonly initial?: (schema: JsonSchema) => unknown;
  /** Kinds with settings of their own: how many rows these take. */
  readonly settingRows?: (schema: JsonSchema) => number;
  /** Stands for a whole handle only, never for a field or an item. */
  readonly outermost?: true;
}

const emptyText = () => "";
const zero = () => 0;
const userStorage = () => USER_STORAGE_PATH;
const filterRows = (schema: JsonSchema) => {
  const { filters: { length } = [] } = uiOptionsOf(schema);
  return length > 0 ? 2 * length + 1 : 2;
};
const optionRows = (schema: JsonSchema) => Math.max(1, 2 * listOf(schema.enum).length);

/**
 * The kinds of handles that people choose from. Each stands for a family of JSON schemas. Their names are among the
 * designer's texts, as "preset." and the kind.
 */
export const widgetKinds = {
  string: {
    icon: "i-clarity:block-quote-line",
    template: { type: "string" },
    valueType: "string",
    initial: emptyText,
    settingRows: () => 4,
  },
  variable: {
    icon: "i-fluent:braces-variable-24-filled",
    template: { contentMediaType: "zavik/var" },
    settingRows: () => 1,
    outermost: true,
  },
  number: {
    icon: "i-mdi:numeric",
    template: { type: "number" },
    valueType: "number",
    initial: zero,
    settingRows: () => 5,
  },
  file: {
    icon: "i-lets-icons:file",
    template: { type: "string", "ui:widget": "file" },
    valueType: "string",
    initial: userStorage,
    settingRows: filterRows,
  },
  dir: {
    icon: "i-lets-icons:folder",
    template: { type: "string", "ui:widget": "dir" },
    valueType: "string",
    initial: userStorage,
  },
  save: {
    icon: "i-lets-icons:folder-file",
    template: { type: "string", "ui:widget": "save" },
    valueType: "string",
    initial: userStorage,
    settingRows: filterRows,
  },
  secret: {
    icon: "i-codicon:key",
    template: { contentMediaType: "zavik/secret", type: "string" },
    valueType: "string",
    initial: emptyText,
  },
  credential: {
    icon: "i-codicon:key",
    template: { contentMediaType: "zavik/credential", type: "string" },
    valueType: "string",
    initial: emptyText,
  },
  boolean: {
    icon: "i-carbon:boolean",
    template: { type: "boolean" },
    valueType: "boolean",
    initial: () => false,
  },
  integer: {
    icon: "i-mdi:numeric",
    template: { type: "integer" },
    valueType: "number",
    initial: zero,
    settingRows: () => 5,
  },
  color: {
    icon: "i-codicon:symbol-color",
    template: { type: "string", "ui:widget": "color", "ui:options": { colorType: "HEX" } },
    valueType: "string",
    initial: () => "#7d7fe9",
    settingRows: () => 1,
  },
  text: {
    icon: "i-carbon:text-long-paragraph",
    template: { type: "string", "ui:widget": "text" },
    valueType: "string",
    initial: emptyText,
  },
  object: {
    icon: "i-material-symbols:data-object",
    template: { type: "object", additionalProperties: false },
    valueType: "object",
    initial: () => ({}),
    settingRows: ({ properties }) => (isRecord(properties) ? Object.keys(properties).length + 1 : 2),
  },
  array: {
    icon: "i-material-symbols:data-array",
    template: { type: "array" },
    valueType: "array",
    initial: () => [],
    settingRows: () => 3,
  },
  select: {
    icon: "i-lucide:list-check",
    template: { enum: [], "ui:options": { labels: [] } },
    initial: (schema) => listOf(schema.enum)[0] ?? null,
    settingRows: optionRows,
  },
  multiSelect: {
    icon: "i-lucide:list-checks",
    template: { type: "array", uniqueItems: true, items: { enum: [] }, "ui:options": { labels: [] } },
    valueType: "array",
    initial: () => [],
    settingRows: (schema) => optionRows(fieldsOf(schema.items)),
  },
  date: {
    icon: "i-mdi:calendar-month-outline",
    template: { type: "string", format: "date-time" },
    valueType: "string",
    initial: (schema) => formatDateValue(new Date(), dateFormatOf(schema)),
    settingRows: () => 1,
  },
  any: { icon: "i-mdi:code-json", template: {} },
  anyOf: {
    icon: "i-mdi:code-json",
    template: { anyOf: [], "ui:options": { labels: [] } },
    settingRows: (schema) => Math.max(1, listOf(schema.anyOf).length),
    outermost: true,
  },
  allOf: {
    icon: "i-mdi:code-json",
    template: { allOf: [], "ui:options": { labels: [] } },
    outermost: true,
  },
  oneOf: {
    icon: "i-mdi:code-json",
    template: { oneOf: [], "ui:options": { labels: [] } },
    outermost: true,
  },
  binary: { icon: "i-charm:binary", template: { contentMediaType: "zavik/bin" }, outermost: true },
  null: {
    icon: "i-mdi:null",
    template: { type: "null" },
    valueType: "null",
    initial: () => null,
  },
} as const satisfies Readonly<Record<string, WidgetKindFacts>>;

export type WidgetKind = keyof typeof widgetKinds;

/** What the table says of a kind. */
export function factsOf(kind: WidgetKind): WidgetKindFacts {
  return widgetKinds[kind];
}

const kindsOfMediaTypes = new Map<unknown, WidgetKind>([
  ["zavik/secret", "secret"],
  ["zavik/credential", "credential"],
  ["zavik/bin", "binary"],
  ["zavik/var", "variable"],
]);

const kindsOfTypes: readonly unknown[] = ["null", "boolean", "integer", "number", "object"];

/** Tells which kind a schema stands for: any, when it stands for no other. */
export function widgetKindOf(schema: JsonSchema | undefined): WidgetKind {
  if (!schema) return "any";
  const special = kindsOfMediaTypes.get(schema.contentMediaType);
  if (special) return special;
  if (isWidgetKind(schema["ui:widget"])) return schema["ui:widget"];
  if (schema.anyOf) return "anyOf";
  if (schema.oneOf) return "oneOf";
  if (schema.allOf) return "any";
  if (schema.enum) return "select";
  const { type } = schema;
  if (type === "array")
    return schema.uniqueItems === true && offersItems(schema.items) ? "multiSelect" : "array";
  if (type === "string") return isDateFormat(schema.format) ? "date" : "string";
  return kindsOfTypes.includes(type) ? (type as WidgetKind) : "any";
}

/** A list without doubles whose items are described otherwise, as texts, offers nothing to choose from. */
function offersItems(items: unknown): boolean {
  return fieldsOf(items).enum !== undefined || Object.keys(fieldsOf(items)).length === 0;
}

export function isWidgetKind(name: unknown): name is WidgetKind {
  return typeof name === "string" && Object.hasOwn(widgetKinds, name);
}

/** Tells whether a package brings the editor of this schema's values, as "package::widget". */
export function isCustomWidgetSchema(schema: JsonSchema | undefined): boolean {
  const widget = schema?.["ui:widget"];
  return typeof widget === "string" && widget.includes("::");
}

/** Tells whether the schema of such a kind leaves open what a value is. */
export function isOpenKind(kind: WidgetKind): boolean {
  return ["any", "variable", "anyOf", "oneOf", "allOf"].includes(kind);
}

/** Tells whether people can write a value of such a kind down. */
export function acceptsValue(kind: WidgetKind): boolean {
  return !isOpenKind(kind) && kind !== "binary";
}
