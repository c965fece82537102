/*
 * Pins down which editor stands in the place of a value, and which kind is edited where the schema
 * allows anything.
 */
import { expect, test } from "vitest";
import { testHandle } from "./test-handle";
import { openKindOf, valueEditorOf } from "./value-editor";

const text = { type: "string" };
const secret = { contentMediaType: "zavik/secret" };

// Each case holds a schema, a value, the expected editor and sometimes a role. Null is allowed
// throughout, since `true` is passed below. Options are compared as data without conversion, so
// "1" is no option of `[1]`, while a fresh `{ a: 1 }` is one of its enum.
test.each([
  [text, "a", { kind: "value", type: "string" }],
  [text, 5, { kind: "unset", expected: "string" }],
  [text, undefined, { kind: "unset", expected: "string" }],
  [text, null, { kind: "null" }],
  [{ enum: [] }, 1, { kind: "define" }],
  [{ enum: [] }, 1, { kind: "unset", expected: "option" }, "user"],
  [{ enum: [1, { a: 1 }] }, { a: 1 }, { kind: "value", type: "select" }],
  [{ enum: [1] }, "1", { kind: "unset", expected: "option" }],
  [{ type: "array", uniqueItems: true, items: { enum: [] } }, [], { kind: "define" }],
  [secret, 5, { kind: "value", type: "secret" }],
  [{}, undefined, { kind: "value", type: "any" }],
] as const)("%j with %j shows %j", (schema, value, editor, role?) => {
  using handle = testHandle({ schema, value, role });
  expect(valueEditorOf(handle.row.widget, true)).toEqual(editor);
});

test.each([
  ["a", "string"],
  [null, "null"],
  [{}, "object"],
  [[], "array"],
  [undefined, "any"],
])("where anything may stand, %j is edited as %s, until a type is chosen", (value, kind) => {
  using handle = testHandle({ schema: {}, value });
  expect(openKindOf(handle.row.widget)).toBe(kind);
  // A chosen kind wins over the one read from the value.
  handle.row.widget.chooseKind("date");
  expect(openKindOf(handle.row.widget)).toBe("date");
});
