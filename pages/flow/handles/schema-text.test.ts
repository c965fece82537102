/*
 * Follows the text editor of a schema over its life: opening, typing, checking, writing to the
 * schema and closing. Checks run asynchronously, so results are awaited, while a change of the
 * schema from elsewhere shows in the text at once.
 */
import { expect, test, vi } from "vitest";
import { cell } from "#/base/cell";
import { sleep } from "#/base/sleep";
import type { JsonSchema } from "../model/handle-definition";
import { checkBySchema } from "../model/schema-check/check-by-schema";
import { SchemaText } from "./schema-text";
import { testHandle } from "./test-handle";

test("who only looks writes nothing, and what was written last isn't lost", async () => {
  const schema$ = cell<JsonSchema | undefined>(undefined);
  const surroundings = { language$: cell("en"), checkBySchema: () => Promise.resolve({}) };
  const open = () => new SchemaText(schema$, surroundings);
  const looked = open();
  // Lets pending work run before and after closing; a late write would otherwise go unnoticed.
  await sleep(0);
  looked.dispose();
  await sleep(0);
  expect(schema$.peek()).toBeUndefined();
  const written = open();
  written.text$.set('{"type":"string"}');
  // Closing comes before the check has answered, so the write has to outlive the editor.
  written.dispose();
  await vi.waitFor(() => expect(schema$.peek()).toEqual({ type: "string" }));
});

test("only a schema is taken over, and the text keeps the form that people gave it", async () => {
  const schema$ = cell<JsonSchema | undefined>({ type: "string" });
  const text = new SchemaText(schema$, {
    language$: cell("en"),
    checkBySchema: (question) => Promise.resolve(checkBySchema(question)),
  });
  for (const [wrong, fault] of [
    ["{", /JSON/],
    ['{"type": "strin"}', /must be equal/],
    ["5", /must be object/],
  ] as const) {
    text.text$.set(wrong);
    // Each pattern fits only its own fault, so the message of the text before can't satisfy the
    // wait.
    await vi.waitFor(() => expect(text.fault$.peek()).toMatch(fault));
  }
  expect(schema$.peek()).toEqual({ type: "string" });
  text.text$.set('{"type":"number"}');
  await vi.waitFor(() => expect(schema$.peek()).toEqual({ type: "number" }));
  await vi.waitFor(() => expect(text.fault$.peek()).toBeUndefined());
  // The compact form survives its own write to the schema, whereas the change from outside below
  // replaces it with indented text.
  expect(text.text$.peek()).toBe('{"type":"number"}');
  schema$.set({ type: "null" });
  expect(text.text$.peek()).toBe('{\n  "type": "null"\n}');
  text.dispose();
});

test("fields in another order are written in it", async () => {
  using handle = testHandle({ schema: { type: "object", properties: { a: {}, b: {} } } });
  const text = handle.row.openSchemaText();
  text.text$.set('{"type":"object","properties":{"b":{},"a":{}}}');
  text.dispose();
  // The names are compared as a list, since comparing the objects would ignore their order.
  await vi.waitFor(() =>
    expect(Object.keys(handle.schema$.peek()!["properties"] as object)).toEqual(["b", "a"]),
  );
});

test("what is no schema yet is there again, until the type is changed elsewhere", () => {
  using handle = testHandle({ schema: { type: "string" } });
  const leave = (change?: (text: SchemaText) => void) => {
    const text = handle.row.openSchemaText();
    change?.(text);
    text.dispose();
    return text.text$.peek();
  };
  leave((text) => text.text$.set('{"type": "num'));
  // A new editor shows the unfinished text of the closed one, so the draft is kept outside the
  // editor.
  expect(leave()).toBe('{"type": "num');
  handle.schema$.set({ type: "null" });
  expect(JSON.parse(leave())).toEqual({ type: "null" });
});
