/*
 * Checks what outlasts a change of kind, and what an output keeps of an input's schema. When the
 * kind changes, choices move between selections and file filters, a package's editor stays, and
 * limits such as minLength go.
 */
import { expect, test } from "vitest";
import { createWidgetSchema, stripCustomWidget } from "./widget-schema";

const labels = (...texts: string[]) => ({ "ui:options": { labels: texts } });
/**
 * Its list of extensions matches the single choice "jpg, png": they are joined with a comma and a
 * space one way and split again the other.
 */
const pictures = [{ name: "Pictures", extensions: ["jpg", "png"] }];

// The choice "gif" comes without a label, so its value also serves as the filter's name.
test.each([
  [
    "a selection becomes types of files",
    { enum: ["jpg, png", "gif"], ...labels("Pictures") },
    "file",
    {
      type: "string",
      "ui:widget": "file",
      "ui:options": { filters: [...pictures, { name: "gif", extensions: ["gif"] }] },
    },
  ],
  [
    "types of files become a selection, broken ones don't",
    { type: "string", "ui:widget": "save", "ui:options": { filters: [...pictures, { name: "x" }, 1] } },
    "select",
    { enum: ["jpg, png"], ...labels("Pictures") },
  ],
  [
    "no type of files that can be read leaves nothing to select",
    { type: "string", "ui:widget": "file", "ui:options": { filters: [{ extensions: ["a"] }] } },
    "select",
    { enum: [], ...labels() },
  ],
  [
    "one of several becomes some of several",
    { enum: [1, "b"], ...labels("one", "") },
    "multiSelect",
    { type: "array", uniqueItems: true, items: { enum: [1, "b"] }, ...labels("one", "") },
  ],
  [
    "and back",
    { type: "array", uniqueItems: true, items: { enum: [1, "b"] }, ...labels("one", "") },
    "select",
    { enum: [1, "b"], ...labels("one", "") },
  ],
  [
    "the editor that a package brings stays",
    { type: "string", "ui:widget": "package::widget", minLength: 1 },
    "number",
    { type: "number", "ui:widget": "package::widget" },
  ],
  ["nothing else goes along", { type: "string", minLength: 1 }, "integer", { type: "integer" }],
] as const)("%s", (_case, former, kind, schema) => {
  expect(createWidgetSchema(kind, former)).toEqual(schema);
});

// An undefined second entry makes the default below apply: the schema must come back unchanged, as
// "text" holds no "::".
test.each([
  [{ type: "string", "ui:widget": "package::widget", "ui:options": { title: "A" } }, { type: "string" }],
  [{ type: "string", "ui:widget": "text", "ui:options": {} }, undefined],
  [undefined, undefined],
])("the schema %j of an input becomes that of an output", (schema, stripped = schema) => {
  expect(stripCustomWidget(schema)).toEqual(stripped);
});
