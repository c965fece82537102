/*
 * Supplies a sample schema for a widget kind: a richer one where the table has it, else the one
 * made by createWidgetSchema.
 */
import type { JsonSchema } from "#/pages/flow/model/handle-definition";
import type { WidgetKind } from "#/pages/flow/model/widget-kind";
import { createWidgetSchema } from "#/pages/flow/model/widget-schema";

const images = { name: "Images", extensions: ["jpg", "png"] };

/** Schemas that show more than the empty one of their kind. */
const schemas: Partial<Record<WidgetKind, JsonSchema>> = {
  file: { type: "string", "ui:widget": "file", "ui:options": { filters: [images] } },
  select: { enum: ["km", "mi"], "ui:options": { labels: ["Kilometres"] } },
  multiSelect: { type: "array", uniqueItems: true, items: { enum: ["sun", "rain", "snow"] } },
  object: { type: "object", properties: { city: { type: "string" }, days: { type: "integer" } } },
  array: { type: "array", items: { type: "string" } },
  anyOf: { anyOf: [{ type: "string" }, { type: "object", properties: { city: { type: "string" } } }] },
};

/**
 * Kinds in the table yield the same object on each call, so callers should copy it before changing
 * it. The select has two values but one label, which leaves "mi" without a label.
 */
export function schemaOfKind(kind: WidgetKind): JsonSchema {
  return schemas[kind] ?? createWidgetSchema(kind);
}
