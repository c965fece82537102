/*
 * Drives the row of a handle through its widget and through the cells behind it, then reads back
 * what value, schema, overrides and errors have become. The handles come from testHandle, which
 * takes the parts that matter to a test. Errors and the type that a handle chooses for itself may
 * arrive later and are awaited with vi.waitFor, whereas a value that follows its type is expected
 * at once.
 */
import { expect, test, vi } from "vitest";
import { cell, derive } from "#/base/cell";
import { testHandle } from "./test-handle";

test("what is wrong follows the value, the connection and the language", async () => {
  const isConnected$ = cell(false);
  const language$ = cell("en");
  using handle = testHandle({
    schema: { type: "string", minLength: 3 },
    value: "ab",
    source: { isConnected$ },
    surroundings: { language$ },
  });
  const expectError = (error: RegExp | undefined) =>
    vi.waitFor(() => {
      const found = handle.row.error$.peek();
      // An error of the kind typeError has no message, so the text is read only where there is
      // one.
      expect(found && "message" in found ? found.message : undefined).toEqual(
        error && expect.stringMatching(error),
      );
    });
  await expectError(/shorter than 3/);
  language$.set("zh-CN");
  await expectError(/不/);
  isConnected$.set(true);
  await expectError(undefined);
  isConnected$.set(false);
  await expectError(/不/);
  handle.value$.set("abc");
  await expectError(undefined);
});

test("a path is looked for once it is set, but not where something is to be saved", async () => {
  const checkPathExists = vi.fn((path: string) => Promise.resolve(path === "/there"));
  using handle = testHandle({
    schema: { type: "string", "ui:widget": "save" },
    value: "/a",
    surroundings: { checkPathExists },
  });
  handle.schema$.set({ type: "string", "ui:widget": "file" });
  handle.value$.set("/gone");
  await vi.waitFor(() => expect(handle.row.error$.peek()).toMatchObject({ message: "$pathNotExists" }));
  handle.value$.set("/there");
  await vi.waitFor(() => expect(handle.row.error$.peek()).toBeUndefined());
  // One call for each path, and none for "/a": it isn't looked for while the widget saves, nor
  // between the change to "file" and the next value, which follow each other without a pause.
  expect(checkPathExists.mock.calls.flat()).toEqual(["/gone", "/there"]);
});

test("a value goes with its type and comes back with it, but one that came with the new type stays", () => {
  using handle = testHandle({ schema: { type: "string" }, value: "mine" });
  const { schema$, value$, row } = handle;
  // Set beforehand so that the next step can show that a new type also clears what the view
  // remembers of the position.
  row.widget.collapsed$.set(true);
  row.widget.setSchemaKind("number");
  expect([value$.peek(), row.widget.collapsed$.peek()]).toEqual([undefined, false]);
  value$.set(5);
  // Here the schema changes from outside and not through the widget, yet 5 is put away for the
  // number and "mine" returns.
  schema$.set({ type: "string" });
  expect(value$.peek()).toBe("mine");
  row.widget.setSchemaKind("number");
  expect(value$.peek()).toBe(5);
});

test("a list in a place for anything becomes a list to edit, but not for a guest", async () => {
  // The handles are made while a derived cell computes, so making one has to work there too.
  const open = (role: "user" | "guest") =>
    derive(() => testHandle({ role, schema: {}, value: [1, "a"] })).value;
  using user = open("user");
  using guest = open("guest");
  await vi.waitFor(() => expect(user.schemaOverrides$.peek()).toEqual([{ schema: { type: "array" } }]));
  // Checked only after the user's override has appeared, so the guest's handle had time to write
  // one as well. The guest still sees both items, without a type being written.
  expect(guest.schemaOverrides$.peek()).toBeUndefined();
  expect(guest.row.widget.contents$.peek()?.children().length).toBe(2);
});

test("of a thousand lists within each other only the first unfold by themselves", () => {
  const value: unknown = JSON.parse("[".repeat(1000) + "]".repeat(1000));
  using handle = testHandle({ schema: {}, value });
  let { widget } = handle.row;
  // Goes down through the first children until a list is folded. Were none folded, the innermost
  // list, which is empty, would have no child and the loop would fail.
  while (!widget.collapsed$.peek()) widget = widget.contents$.peek()!.children()[0]!;
  expect(widget.path.length).toBeLessThan(20);
  // What is folded by itself can still be unfolded by hand.
  widget.collapsed$.set(false);
  expect(widget.collapsed$.peek()).toBe(false);
});

test("each of several types keeps its own value", () => {
  const schema = { anyOf: [{ type: "string" }, { type: "number" }] };
  using handle = testHandle({ schema, value: "a", role: "user" });
  const contents = handle.row.widget.contents$.peek();
  if (contents?.kind !== "anyOf") throw new Error("No types to choose from");
  contents.select(1);
  expect([handle.value$.peek(), contents.option$.peek()?.widgetType$.peek()]).toEqual([undefined, "number"]);
  contents.option$.peek()!.value$!.set(5);
  contents.select(0);
  // Going back to the first type leaves no entry behind, since that one counts as chosen without
  // any selection.
  expect([handle.value$.peek(), handle.schemaOverrides$.peek()]).toEqual(["a", undefined]);
  contents.select(1);
  expect(handle.value$.peek()).toBe(5);
});

test("a user adds fields of the node's own, and leaves those of the definition alone", () => {
  const schema = { type: "object", properties: { a: {} } };
  const overrides = [{ path: "a", schema: { type: "string" } }];
  using handle = testHandle({ schema, value: { a: "a" }, overrides, role: "user" });
  const contents = handle.row.widget.contents$.peek();
  if (contents?.kind !== "object") throw new Error("No fields");
  contents.addField("a");
  // Does nothing, because a belongs to the definition and is fixed.
  contents.removeField("a");
  // The first is refused because a is fixed, the second because the name a is taken.
  expect([contents.renameField("a", "b"), contents.renameField("field", "a")]).toEqual([false, false]);
  expect(contents.fields$.peek().map(({ name, isFixed }) => [name, isFixed])).toEqual([
    ["a", true],
    ["field", false],
  ]);
  // The added field shows up neither in the definition's schema nor in the value, which gets
  // nothing until the field is set.
  expect([handle.schema$.peek(), handle.value$.peek()]).toEqual([schema, { a: "a" }]);
  handle.schema$.set({ ...schema, additionalProperties: false });
  expect(["a", "field"].map((name) => contents.canAddField(name))).toEqual([false, true]);
});

// The columns are the type, the value before, the block's value, whether null is allowed, and the
// result. A block's 6 doesn't fit a string, so the result is the empty text. In the last row null
// is already there, so resetting to the block's null would change nothing, and the empty text is
// taken instead.
test.each([
  ["the block's value", "string", 5, "block", false, "block"],
  ["what its kind begins with, where the block's is of another type", "string", 5, 6, false, ""],
  ["null, where the block says so", "string", 5, null, true, null],
  ["something else, where it was null", "string", null, null, true, ""],
])("a value that doesn't fit becomes %s", (_case, type, value, defaultValue, isNullable, result) => {
  using handle = testHandle({ schema: { type }, value, source: { defaultValue$: cell(defaultValue) } });
  handle.nullable$.set(isNullable);
  handle.row.widget.reset();
  expect(handle.value$.peek()).toBe(result);
});

test.each([
  [undefined, { a: "new", b: "b", c: 1 }],
  [false, { a: "new", b: "b" }],
])(
  "a field that is set keeps the others, and what has no field where that is allowed",
  (additionalProperties, value) => {
    const properties = { a: {}, b: {} };
    using handle = testHandle({
      schema: { type: "object", properties, additionalProperties },
      value: { c: 1, b: "b" },
    });
    handle.row.widget.contents$.peek()!.children()[0]!.value$!.set("new");
    // Compared as text because the order of keys counts: a and b come in the order of the schema
    // although b was there first, and c follows. With additionalProperties false, c is dropped.
    expect(JSON.stringify(handle.value$.peek())).toBe(JSON.stringify(value));
  },
);

test("nobody changes the type that a block fixes for its additional handles", () => {
  const restriction$ = cell<unknown>({ json_schema: { type: "number" }, nullable: true });
  using handle = testHandle({ schema: { type: "string" }, value: 5, source: { restriction$ } });
  const { row, schema$ } = handle;
  // Both this and the next step are ignored: the restriction goes on giving number and true, and
  // the handle's own schema keeps its string underneath.
  row.widget.setSchemaKind("boolean");
  row.context.nullable$.set(false);
  expect([row.widget.widgetType$.peek(), row.context.nullable$.peek(), schema$.peek()]).toEqual([
    "number",
    true,
    { type: "string" },
  ]);
  // This restriction names no type, so the handle's own schema shows again.
  restriction$.set(true);
  expect(row.widget.widgetType$.peek()).toBe("string");
});

test("another type for a position forgets what was chosen below it, and warns of nothing there any more", () => {
  const file = { type: "string", "ui:widget": "file" };
  const overrides = [
    { schema: { type: "object" } },
    { path: "a", schema: file },
    { path: ["a", "b"], schema: file },
  ];
  using handle = testHandle({ schema: {}, value: { a: "" }, overrides });
  const { widget } = handle.row;
  expect(widget.warning$.peek()).toBe("$filePathEmpty");
  // Only the root's own entry remains of the three. The warning goes with the entry for a, which
  // had made its empty text a file path.
  widget.chooseKind("text");
  expect([widget.warning$.peek(), handle.schemaOverrides$.peek()?.length]).toEqual([undefined, 1]);
});

test("a manifest that holds nonsense can still be edited", () => {
  const overrides = ["x", { path: {} }, { path: ["a"], schema: 5 }, null];
  // Covers a list with broken entries, an object and a text in place of the overrides, while the
  // value is a list where the schema wants an object.
  for (const nonsense of [overrides, { a: 1 } as never, "text" as never]) {
    using handle = testHandle({ schema: { type: "object" }, value: [1], overrides: nonsense });
    const contents = handle.row.widget.contents$.peek();
    if (contents?.kind !== "object") throw new Error("No fields");
    contents.addField();
    contents.children().at(-1)!.chooseKind("string");
    contents.children().at(-1)!.value$!.set("new");
    // The new field is all that is left, as the former list [1] supplies no fields. Only the
    // values are compared, since the name of the field was not chosen here.
    expect(Object.values(handle.value$.peek() as object)).toEqual(["new"]);
  }
});
