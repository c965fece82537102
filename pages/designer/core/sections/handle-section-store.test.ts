/*
 * Checks a section of handles from outside: each test opens one over plain cells, acts on the
 * section or its rows, and compares the names shown with what has been written to the cells. The
 * shared lists are small but mix the cases that matter: a handle with a widget of its own, a
 * heading, a handle with a link, a link without a handle, and a handle that the node itself added.
 * Sections are collected as they are opened and disposed after each test.
 */
import { afterEach, expect, test, vi } from "vitest";
import { cell, type Writable } from "#/base/cell";
import { equalData } from "#/base/equality";
import { ReactiveMap } from "#/base/reactive-map";
import type { HandleRowStore } from "#/pages/flow/handles/handle-row-store";
import type { HandleInputFrom } from "#/pages/flow/model/handle-link";
import { PackageTranslations } from "#/pages/flow/model/translations/package-translations";
import type { HandleEntries } from "./handle-entries";
import type { HandleSectionSource } from "./handle-section-source";
import { HandleSectionStore } from "./handle-section-store";
import type { HandleSectionType } from "./section-rules";
import type { ShowSettings } from "./section-store";

const text = { type: "string" };
/**
 * A handle with this widget is listed in widgetHandles$ and not among the rows, which is why "w"
 * is missing from the expected names.
 */
const widget = { type: "string", "ui:widget": "maps::place" };
const entries: HandleEntries = [
  { handle: "w", json_schema: widget },
  { handle: "a", json_schema: text },
  { group: "G" },
  { handle: "b", json_schema: text, value: 1 },
];
/**
 * "a" has both a link and a value. No definition has the name "gone", so that entry shows whether
 * edits leave alone what they don't know.
 */
const links: readonly HandleInputFrom[] = [
  { handle: "a", value: "x", from_node: [{ node_id: "n", output_handle: "o" }] },
  { handle: "gone", value: "kept" },
];

const opened: HandleSectionStore[] = [];
// Taking everything out of the array while disposing means that no section is disposed again after
// the next test.
afterEach(() => opened.splice(0).forEach((section) => section.dispose()));

/**
 * Whatever is in `source` replaces the default of that name. The lists that are returned remain
 * the defaults, so a test that passes a cell of its own must look at that cell instead.
 */
function open(type: HandleSectionType, source: Partial<HandleSectionSource> = {}) {
  const lists = {
    defs$: cell<HandleEntries | undefined>(entries, equalData),
    inputsFrom$: cell<readonly HandleInputFrom[] | undefined>(links, equalData),
    additional: {
      defs$: cell<HandleEntries | undefined>([{ handle: "x" }], equalData),
      setting$: cell(true),
    },
  };
  const showSettings$: Writable<ShowSettings | undefined> = cell(undefined, equalData);
  const section = new HandleSectionStore(type, {
    role: "author",
    connected$: cell(["a"]),
    showSettings$,
    translations: new PackageTranslations("/app", cell("en"), true),
    surroundings: {
      language$: cell("en"),
      pathExists: new ReactiveMap(),
      checkPathExists: () => Promise.resolve(true),
      checkBySchema: () => Promise.resolve({}),
    },
    uiState: undefined,
    ...lists,
    ...source,
  });
  opened.push(section);
  // Headings are put in angle brackets, to tell a group from a handle of the same name.
  const names = () =>
    section.$.handles.peek().map((row) => (typeof row === "string" ? `<${row}>` : row.name));
  return { section, showSettings$, names, ...lists };
}

const rowOf = (section: HandleSectionStore, name: string) => section.row(name) as HandleRowStore;

test("rows stay while their handles do, and edits of one touch no other", () => {
  const { section, defs$, names } = open("inputs");
  expect([names(), section.widgetHandles$.peek().map(({ name }) => name)]).toEqual([
    ["a", "<G>", "b", "x"],
    ["w"],
  ]);
  const [a, b] = [rowOf(section, "a"), rowOf(section, "b")];
  a.context.schema$.set({ type: "number" });
  // The index counts in the order shown, with "w" last: a, G, b, w becomes b, a, G, w. That order
  // is written back, so the first definition is now the last one.
  section.moveHandle("b", 0);
  expect([rowOf(section, "a"), rowOf(section, "b"), names()]).toEqual([a, b, ["b", "a", "<G>", "x"]]);
  expect(defs$.peek()!.at(-1)).toEqual(entries[0]);
});

test("a handle that gets another name takes along its link, its folds and its settings, and no other's name", () => {
  const renames: unknown[][] = [];
  const { section, inputsFrom$, showSettings$ } = open("inputs", {
    uiState: { collapsed: { a: { "[]": true } }, height: { a: { "[]": "tall" } } },
    onDidRename: (...names) => renames.push(names),
  });
  rowOf(section, "a").source.isSettingsOpen$!.set(true);
  // Taken by another definition, taken by a handle that the node added, empty, and a name that has
  // a meaning of its own on JavaScript objects. None of them may reach onDidRename, as the single
  // entry in `renames` shows later.
  expect(["b", "x", "", "__proto__"].map((name) => section.renameHandle("a", name))).toEqual(
    Array(4).fill(false),
  );
  expect(section.renameHandle("a", "c")).toBe(true);
  expect(inputsFrom$.peek()).toEqual([{ ...links[0], handle: "c" }, links[1]]);
  expect(showSettings$.peek()).toEqual({ scope: "input", handle: "c" });
  // The folds have moved to "c". The stored height isn't a number and doesn't come back.
  expect(section.uiState$.peek()).toEqual({ collapsed: { c: { "[]": true } } });
  // The false says that "a" belongs to the block's definitions and not to the handles that the
  // node added.
  expect(renames).toEqual([["a", "c", false]]);
  // Deleting takes the entry of "c" from the node's values and closes its settings, while "gone"
  // stays.
  section.deleteHandle("c");
  expect([inputsFrom$.peek(), showSettings$.peek()]).toEqual([[links[1]], undefined]);
});

test.each([
  ["an author", "author", ["a", "input", "<G>", "b", "x"]],
  ["a user, among the node's own", "user", ["a", "<G>", "b", "x", "input"]],
  ["a guest not at all", "guest", ["a", "<G>", "b", "x"]],
] as const)("a new handle is defined by %s", (_case, role, expected) => {
  const { section, names } = open("inputs", { role });
  section.addNewHandle();
  // For a user and a guest this tries to delete a handle of the block, which has to stay. The
  // author deletes a name that doesn't exist, which changes nothing.
  section.deleteHandle(role === "author" ? "nothing" : "a");
  expect(names()).toEqual(expected);
});

test("groups are headings that come and go; who may only use the block folds them for himself", () => {
  const { section, defs$, names } = open("inputs");
  // The new heading goes to the end and takes "a" along, under the free name "Group". That is why
  // the next rename, to the same name, has no effect and only the one to "More" counts.
  section.addGroup("a");
  section.renameGroup("G", "Group");
  section.renameGroup("G", "More");
  section.toggleGroup("More");
  expect(names()).toEqual(["<More>", "b", "<Group>", "a", "x"]);
  expect(defs$.peek()).toContainEqual({ group: "More", collapsed: true });
  // Only the heading goes: "b" stays, and no trace of the fold is left in the state.
  section.deleteGroup("More");
  expect([names(), section.uiState$.peek()]).toEqual([["b", "<Group>", "a", "x"], undefined]);
  const user = open("inputs", { role: "user" });
  user.section.toggleGroup("G");
  expect([user.defs$.peek(), user.section.uiState$.peek()]).toEqual([
    entries,
    { groupCollapsed: { G: true } },
  ]);
});

test.each([
  [
    "inputs",
    { handle: "input", json_schema: text, executor_name: undefined },
    { handle: "input", value: "x" },
  ],
  ["outputs", { handle: "output", json_schema: text, executor_name: undefined }, undefined],
] as const)(
  "a row that is dropped on %s becomes a handle there, with its value where that can be",
  (type, def, link) => {
    const { section, defs$, inputsFrom$ } = open(type);
    // Comes from a second section, where "a" has the value "x" through its entry among the node's
    // values. Here "a" is taken, so the new handle is named after the kind of section.
    const dragged = open("inputs").section.grabHandle("a")!;
    const name = section.dropHandle(dragged, new PackageTranslations("/b", cell("en"), true), {
      anchor: { group: "G" },
    });
    expect(name).toBe(def.handle);
    // The heading G is at index 2, so what is dropped on it lands at 3. The definition holds no
    // value: for inputs it is written to the node's values instead, and outputs have no place for
    // it.
    expect(defs$.peek()![3]).toEqual({
      ...def,
      kind: undefined,
      nullable: undefined,
      description: undefined,
    });
    expect(inputsFrom$.peek()!.at(-1)).toEqual(link ?? links[1]);
  },
);

test("the value of a value node stands in its definition", () => {
  const { section, defs$, inputsFrom$ } = open("value", { inputsFrom$: undefined, additional: undefined });
  // Without inputsFrom$ the row has only the definition to write to, where "tea" replaces the 1.
  rowOf(section, "b").context.value$!.set("tea");
  expect(defs$.peek()!.at(-1)).toMatchObject({ handle: "b", value: "tea" });
  expect(inputsFrom$.peek()).toBe(links);
});

test.each([
  ["inputs", true, {}],
  ["value", false, {}],
  ["subflowInput", false, {}],
  ["subflowInput", true, { fed$: cell(["a"]) }],
] as const)("whether a link to a handle of %s takes the place of its value: %s", (type, isFed, source) => {
  // "a" is in connected$ each time, so the differing answers come from the type of section alone,
  // and for the last case from fed$.
  expect(rowOf(open(type, source).section, "a").isFed$.value).toBe(isFed);
});

test("of hundreds of inputs the first are looked at closely, and one that lacks its value is found anywhere", () => {
  const many = Array.from({ length: 500 }, (_, index) => ({ handle: `h${index}`, json_schema: text }));
  const values = many.map(({ handle }) => ({ handle, value: "tea" }));
  const inputsFrom$ = cell<readonly HandleInputFrom[] | undefined>(values, equalData);
  const display$ = vi.spyOn(PackageTranslations.prototype, "display$");
  const { section } = open("inputs", { defs$: cell<HandleEntries | undefined>(many), inputsFrom$ });
  expect(section.hasError$.peek()).toBe(false);
  // Counts the calls of display$ as a measure of how many rows were really built: far fewer than
  // 500, even after hasError$ has been read.
  expect(display$.mock.calls.length).toBeLessThan(150);
  // h300 stands far down the list, so its missing value has to be noticed without a close look at
  // each row before it.
  inputsFrom$.set(values.filter(({ handle }) => handle !== "h300"));
  expect(section.hasError$.peek()).toBe(true);
});
