/*
 * Runs edits through a store opened on one schema cell and compares the whole schema that the cell
 * holds afterwards. The stores of fields and types have no schema of their own: what they are told
 * is written back into that same cell, so one comparison covers the path from child to parent.
 * Only the folding state lives in a store itself.
 */
import { expect, test } from "vitest";
import { cell } from "#/base/cell";
import type { JsonSchema } from "../model/handle-definition";
import { schemaSetting } from "./schema-settings";
import { SchemaWidgetStore } from "./schema-widget-store";

const labels = (...texts: string[]) => ({ "ui:options": { labels: texts } });

function open(schema: JsonSchema) {
  const schema$ = cell<JsonSchema | undefined>(schema);
  return { schema$, store: new SchemaWidgetStore(schema$) };
}

// The new option lands at `after + 1`, so -1 puts it first. Missing labels count as empty: with
// "A" alone for a and b, adding after 0 gives "A", "", "". Where no option has a label, the list
// of labels ends up empty.
test.each([
  [["a", "b"], labels("A", "B"), -1, ["", "a", "b"], labels("", "A", "B")],
  [["a", "b"], labels("A"), 0, ["a", "", "b"], labels("A", "", "")],
  [["a"], {}, 0, ["a", ""], labels()],
])("to the options %j with %j one is added after %i", (options, named, after, then, thenNamed) => {
  const { schema$, store } = open({ enum: options, ...named });
  store.addOption(after);
  expect(schema$.peek()).toEqual({ enum: then, ...thenNamed });
});

test("an option takes its label along, be it a value or a type", () => {
  const { schema$, store } = open({ anyOf: [{ type: "string" }, {}], ...labels("Text", "Any") });
  store.addOption(1);
  // Three options stand here: the text type, {} and the added {}. Taking out the first moves "Any"
  // to place 0 along with its type.
  store.options$.set(store.options$.peek().toSpliced(0, 1));
  store.types$.peek()[1]!.setKind("number");
  expect(schema$.peek()).toEqual({ anyOf: [{}, { type: "number" }], ...labels("Any", "") });
});

test("a setting is read where it fits, and leaves no trace when it goes", () => {
  const { schema$ } = open({ type: "number", "ui:options": { colorType: "CMYK" } });
  expect(schemaSetting(schema$, "colorType").peek()).toBeUndefined();
  schemaSetting(schema$, "step").set(2);
  schemaSetting(schema$, "minimum").set(5);
  expect(schema$.peek()).toEqual({
    type: "number",
    minimum: 5,
    "ui:options": { colorType: "CMYK", step: 2 },
  });
  // `toEqual` passes over keys that hold undefined, so the keys themselves are compared to show
  // that "minimum" is gone.
  schemaSetting(schema$, "minimum").set(undefined);
  expect(Object.keys(schema$.peek()!)).toEqual(["type", "ui:options"]);
});

test("settings unfold when a kind that has some is chosen, until somebody folds them", () => {
  const { store } = open({ type: "object", properties: { a: { type: "string" } } });
  const { widget } = store.fields$.peek()[0]!;
  const expanded = [widget.expanded$.peek()];
  for (const kind of ["select", "boolean", "number", "string"] as const) {
    widget.setKind(kind);
    expanded.push(widget.expanded$.peek());
  }
  widget.expanded$.set(false);
  // The first entry is the start, then one for each kind: of the four, only boolean has no
  // settings to unfold. The last is the fold by hand.
  expect([...expanded, widget.expanded$.peek()]).toEqual([false, true, false, true, true, false]);
  expect(store.fields$.peek()[0]!.widget).toBe(widget);
});

test("no field takes the name of another", () => {
  const { schema$, store } = open({ type: "object" });
  store.addField();
  store.fields$.peek()[0]!.widget.setKind("number");
  // The new field becomes "field2", as "field" is taken, and is expected with the number type of
  // the field that it follows.
  store.addField("field");
  expect(["field2", "", "__proto__", "b"].map((name) => store.renameField("field", name))).toEqual([
    false,
    false,
    false,
    true,
  ]);
  expect(schema$.peek()).toEqual({
    type: "object",
    properties: { b: { type: "number" }, field2: { type: "number" } },
  });
});
