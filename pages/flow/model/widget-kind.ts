import type { JsonSchema } from "./handle-definition";

/** The type of a value that is stored as JSON. @public */
export type ValueType = "string" | "number" | "boolean" | "object" | "array" | "null";

interface WidgetKindFacts {
  readonly icon: string;
  /** What a new schema of the kind begins as. */
  readonly template: JsonSchema;
  /** What a value must be; nothing where every type may stand. */
  readonly valueType?: ValueType;
}

/** The kinds of handles that people choose from. Each stands for a family of JSON schemas. @public */
export const widgetKinds = {
  string: { icon: "i-clarity:block-quote-line", template: { type: "string" }, valueType: "string" },
  variable: {
    icon: "i-fluent:braces-variable-24-filled",
    template: { contentMediaType: "zavik/var" },
  },
  number: { icon: "i-mdi:numeric", template: { type: "number" }, valueType: "number" },
  file: {
    icon: "i-lets-icons:file",
    template: { type: "string", "ui:widget": "file" },
    valueType: "string",
  },
  dir: {
    icon: "i-lets-icons:folder",
    template: { type: "string", "ui:widget": "dir" },
    valueType: "string",
  },
  save: {
    icon: "i-lets-icons:folder-file",
    template: { type: "string", "ui:widget": "save" },
    valueType: "string",
  },
  secret: {
    icon: "i-codicon:key",
    template: { contentMediaType: "zavik/secret", type: "string" },
    valueType: "string",
  },
  credential: {
    icon: "i-codicon:key",
    template: { contentMediaType: "zavik/credential", type: "string" },
    valueType: "string",
  },
  boolean: { icon: "i-carbon:boolean", template: { type: "boolean" }, valueType: "boolean" },
  integer: { icon: "i-mdi:numeric", template: { type: "integer" }, valueType: "number" },
  color: {
    icon: "i-codicon:symbol-color",
    template: { type: "string", "ui:widget": "color", "ui:options": { colorType: "HEX" } },
    valueType: "string",
  },
  text: {
    icon: "i-carbon:text-long-paragraph",
    template: { type: "string", "ui:widget": "text" },
    valueType: "string",
  },
  object: {
    icon: "i-material-symbols:data-object",
    template: { type: "object", additionalProperties: false },
    valueType: "object",
  },
  array: { icon: "i-material-symbols:data-array", template: { type: "array" }, valueType: "array" },
  select: { icon: "i-lucide:list-check", template: { enum: [], "ui:options": { labels: [] } } },
  multiSelect: {
    icon: "i-lucide:list-checks",
    template: { type: "array", uniqueItems: true, items: { enum: [] }, "ui:options": { labels: [] } },
    valueType: "array",
  },
  date: {
    icon: "i-mdi:calendar-month-outline",
    template: { type: "string", format: "date-time" },
    valueType: "string",
  },
  any: { icon: "i-mdi:code-json", template: {} },
  anyOf: { icon: "i-mdi:code-json", template: { anyOf: [], "ui:options": { labels: [] } } },
  allOf: { icon: "i-mdi:code-json", template: { allOf: [], "ui:options": { labels: [] } } },
  oneOf: { icon: "i-mdi:code-json", template: { oneOf: [], "ui:options": { labels: [] } } },
  binary: { icon: "i-charm:binary", template: { contentMediaType: "zavik/bin" } },
  null: { icon: "i-mdi:null", template: { type: "null" }, valueType: "null" },
} as const satisfies Readonly<Record<string, WidgetKindFacts>>;

export type WidgetKind = keyof typeof widgetKinds;

const kindsOfMediaTypes = new Map<unknown, WidgetKind>([
  ["zavik/secret", "secret"],
  ["zavik/credential", "credential"],
  ["zavik/bin", "binary"],
  ["zavik/var", "variable"],
]);

const kindsOfTypes: readonly unknown[] = ["null", "boolean", "integer", "number", "object"];
const dateFormats: readonly unknown[] = ["date", "time", "date-time"];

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
  if (type === "array") return schema.uniqueItems === true ? "multiSelect" : "array";
  if (type === "string") return dateFormats.includes(schema.format) ? "date" : "string";
  return kindsOfTypes.includes(type) ? (type as WidgetKind) : "any";
}

/** @public */
export function isWidgetKind(name: unknown): name is WidgetKind {
  return typeof name === "string" && Object.hasOwn(widgetKinds, name);
}

/** Tells whether a package brings the editor of this schema's values, as "package::widget". @public */
export function isCustomWidgetSchema(schema: JsonSchema | undefined): boolean {
  const widget = schema?.["ui:widget"];
  return typeof widget === "string" && widget.includes("::");
}
