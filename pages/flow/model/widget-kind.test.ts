/*
 * Pins down which property of a schema decides its kind when several could, with a table of
 * schemas and the kind that widgetKindOf must answer for each.
 */
import { expect, test } from "vitest";
import { widgetKindOf } from "./widget-kind";

// The name "constructor" is no own key of widgetKinds, so that row falls through to its type,
// integer.
test.each([
  [undefined, "any"],
  [{ type: "string", "ui:widget": "package::widget" }, "string"],
  [{ "ui:widget": "color" }, "color"],
  [{ "ui:widget": "constructor", type: "integer" }, "integer"],
  [{ allOf: [{}] }, "any"],
  [{ anyOf: [], enum: [1] }, "anyOf"],
  [{ enum: ["a"], type: "number" }, "select"],
  [{ type: "array", items: { enum: ["a"] } }, "array"],
  [{ type: "array", uniqueItems: true }, "multiSelect"],
  [{ type: "array", uniqueItems: true, items: { type: "string", enum: ["a"] } }, "multiSelect"],
  [{ type: "array", uniqueItems: true, items: { type: "string" } }, "array"],
  [{ type: ["string", "null"] }, "any"],
  [{ type: "string", format: "email" }, "string"],
  [{ type: "string", format: "time" }, "date"],
  [{ contentMediaType: "zavik/var", type: "string" }, "variable"],
] as const)("the schema %j is of the kind %s", (schema, kind) => {
  expect(widgetKindOf(schema as never)).toBe(kind);
});
