/*
 * Checks which kind and which fit a handle's value is shown with, reading `shown$` of the topmost
 * widget. Each case builds a real handle over cells, so a change of nullability or of the chosen
 * type reaches `shown$` as it would in use.
 */
import { expect, test } from "vitest";
import type { JsonSchema } from "../model/handle-definition";
import type { HandleRole } from "../model/handle-list";
import type { WidgetKind } from "../model/widget-kind";
import type { ValueFit } from "./shown-value";
import { testHandle } from "./test-handle";

const text = { type: "string" };
const secret = { contentMediaType: "zavik/secret" };

// Without a role the handle is an author's. That decides the empty enum: an author gets
// "lacksOptions", while a user, who can't add options, gets "enumError" for the same value.
test.each<[JsonSchema, unknown, WidgetKind, ValueFit, HandleRole?]>([
  [text, "a", "string", "fits"],
  [text, 5, "string", "typeError"],
  [text, undefined, "string", "typeError"],
  [text, null, "string", "null"],
  [{ type: "integer" }, 5, "integer", "fits"],
  [{ enum: [] }, 1, "select", "lacksOptions"],
  [{ enum: [] }, 1, "select", "enumError", "user"],
  [{ enum: [1, { a: 1 }] }, { a: 1 }, "select", "fits"],
  [{ enum: [1] }, "1", "select", "enumError"],
  [{ enum: [1] }, null, "select", "null"],
  [{ enum: [null] }, null, "select", "fits"],
  [{ type: "array", uniqueItems: true, items: { enum: [] } }, [], "multiSelect", "lacksOptions"],
  [{ anyOf: [] }, 1, "anyOf", "lacksOptions"],
  [secret, 5, "secret", "fits"],
  [{ contentMediaType: "zavik/bin" }, undefined, "binary", "fits"],
])("%j with %j is a %s: %s", (schema, value, kind, fit, role) => {
  using handle = testHandle({ schema, value, role });
  handle.nullable$.set(true);
  const { shown$ } = handle.row.widget;
  expect(shown$.peek()).toMatchObject({ kind, fit, schema });
  handle.nullable$.set(false);
  // Null is a fit of its own only while the handle is nullable. After that the same null is a
  // "typeError" for text and an "enumError" for a select.
  if (fit === "null") expect(shown$.peek().fit).toMatch("Error");
});

test.each([
  ["a", "string"],
  [null, "null"],
  [{}, "object"],
  [[], "array"],
  [undefined, "any"],
])("where anything may stand, %j is edited as %s, until a type is chosen", (value, kind) => {
  using handle = testHandle({ schema: {}, value });
  expect(handle.row.widget.shown$.peek().kind).toBe(kind);
  // From here the chosen type decides, not the value: even the list is edited as a date.
  handle.row.widget.chooseKind("date");
  expect(handle.row.widget.shown$.peek().kind).toBe("date");
});
