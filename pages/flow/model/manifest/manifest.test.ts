/*
 * Checks that a manifest changes no more of its text than an edit asks for, and that texts from
 * outside and edits made here don't overwrite each other. Most tests follow one path:
 * `createManifest` reads a text, a cell or a node method edits its tree, and `takeText` gives the
 * text to save, or nothing where no edit waits. `expectText` goes the other way: it is called
 * before a text is read, and the function it returns takes that text. The last tests put bounds on
 * time and on the number of nodes.
 */
import { describe, expect, test } from "vitest";
import { parse } from "yaml";
import type { Writable } from "#/base/cell";
import { countWork } from "#/base/count-work";
import { TooLongError } from "../yaml/too-long-error";
import { createManifest, type ManifestOf } from "./manifest";

/**
 * Holds on purpose what an edit could lose: comments, quotes, unknown keys such as `since` and
 * `lately`, a list entry that is no definition, a node without an id, and two nodes named `two`.
 */
const block = `# made by hand
title: "Sum"   # shown in the menu
future: {kept: yes}

inputs_def:
  # the first
  - handle: a
    json_schema: {type: number}
    since: 2   # no field of ours
  - 5
  - group: More
  # the second
  - handle: b   # b it is
    value: 'x'
nodes:
  - title: no id yet
  - node_id: "one"
    title: One
  - node_id: two   # first of that name
  - node_id: two
    task: self::sum
    inputs_from:
      - handle: a
        value: 3
        # from one
        from_node:
          - node_id: one
            output_handle: out
            lately: true
      - handle: b
# the end
`;

type Subflow = ManifestOf<"subflow">;

/** Each edit with what it takes away from the text and puts in its place. */
const edits: Record<string, readonly [edit: (manifest: Subflow) => void, ...changes: [string, string][]]> = {
  "a text keeps its quotes and its comment": [({ $$ }) => $$.title.set("Total"), [`"Sum"`, `"Total"`]],
  "a text with lines becomes a block": [
    ({ $$ }) => $$.description.set("a\nb"),
    ["# the end", "description: |-\n  a\n  b\n# the end"],
  ],
  "a field set to nothing goes": [
    ({ $$ }) => $$.title.set(undefined),
    [`title: "Sum"   # shown in the menu\n`, ""],
  ],
  "a new entry leaves its neighbours alone": [
    ({ $$ }) => $$.inputs_def.set([{ handle: "new", nullable: true }, ...$$.inputs_def.peek()!]),
    ["  # the first\n", "  - handle: new\n    nullable: true\n  # the first\n"],
  ],
  "a renamed entry keeps what nobody here knows": [
    ({ $$ }) =>
      $$.inputs_def.set(
        $$.inputs_def
          .peek()!
          .map((def) => ("handle" in def && def.handle === "a" ? { ...def, handle: "z" } : def)),
      ),
    ["- handle: a\n    json", "- handle: z\n    json"],
  ],
  "a removed entry takes only itself away": [
    ({ $$ }) => $$.inputs_def.set($$.inputs_def.peek()!.filter((def) => !("group" in def))),
    ["  - group: More\n", ""],
  ],
  "a changed value leaves its links alone": [
    ({ nodes }) => {
      // Of the two nodes with this id the later one counts. The first has no `inputs_from`, so
      // `peek()!` below would fail on it.
      const { inputs_from } = nodes.peek("two")!.$$;
      // The links as read here lack `lately`, which no format knows. Setting them back must still
      // leave it in the file, as it must the comment above `from_node`.
      inputs_from.set(
        inputs_from.peek()!.map((link) => (link.handle === "a" ? { ...link, value: 4 } : link)),
      );
    },
    ["value: 3", "value: 4"],
  ],
  "a new node comes last": [
    (manifest) => manifest.upsertNodes([{ node_id: "three", task: "self::sum", title: undefined }]),
    ["# the end", "  - node_id: three\n    task: self::sum\n# the end"],
  ],
  "what stands in a new node twice is written twice": [
    (manifest) => {
      // The same array goes under two keys. The YAML library by default writes an object that it
      // meets again as an alias of the first, which people could hardly edit, so the expected text
      // has the list in full both times.
      const links = [{ handle: "a", value: ["x"] }];
      manifest.upsertNodes([{ node_id: "three", inputs_from: links, inputs_def: links }]);
    },
    [
      "# the end",
      `  - node_id: three
    inputs_from:
      - handle: a
        value:
          - x
    inputs_def:
      - handle: a
        value:
          - x
# the end`,
    ],
  ],
  "a removed node leaves those without an id, and its namesake": [
    (manifest) => manifest.removeNodes(["one"]),
    [`  - node_id: "one"\n    title: One\n`, ""],
  ],
  "a renamed node keeps its place": [
    (manifest) => manifest.renameNode("one", "first"),
    [`"one"\n`, `"first"\n`],
  ],
};

/** Inline lists and maps become blocks at the first save, whatever was edited. */
const asBlocks = (text: string) =>
  text
    .replace("future: {kept: yes}", "future:\n  kept: yes")
    .replace("json_schema: {type: number}", "json_schema:\n      type: number");

test.each(Object.entries(edits))("%s", (_, [edit, ...changes]) => {
  const manifest = createManifest("subflow", "/flow.yaml", block, true);
  edit(manifest);
  // The changes are made in the text before `asBlocks` turns inline maps into blocks, so they must
  // match `block` as it is written above. A replacement hits the first match alone, which is why
  // `- handle: a` is given with the line after it: links have that handle, too.
  const expected = changes.reduce((text, [from, to]) => text.replace(from, to), block);
  expect(manifest.takeText()).toBe(asBlocks(expected));
});

// The new data has the same title, no icon and a task. So `'A'` keeps its quotes, the icon's line
// goes and the task comes last.
test("new data for a node changes only what differs, and a node of another kind takes its place", () => {
  const manifest = createManifest(
    "flow",
    "/flow.yaml",
    "nodes:\n  - node_id: a   # first\n    title: 'A'\n    icon: x\n",
    true,
  );
  const node = manifest.nodes.peek("a")!;
  manifest.upsertNodes([{ node_id: "a", title: "A", task: "self::b" }]);
  expect(manifest.takeText()).toBe("nodes:\n  - node_id: a   # first\n    title: 'A'\n    task: self::b\n");
  // The node is still the same object, and a cell that was taken from it follows the file: whoever
  // holds either needn't ask again.
  expect([manifest.nodes.peek("a"), node.$.icon.value]).toEqual([node, undefined]);
  // With `values` and no `task` the data is that of a value node. Its fields come from another
  // table, so a new object stands under the id.
  manifest.upsertNodes([{ node_id: "a", values: [] }]);
  expect(manifest.nodes.peek("a")).toMatchObject({ nodeType: "value" });
});

test("what others stand for by an alias can be edited and removed", () => {
  // Node `b` has no list of its own, just an alias of the one in `a`. Emptying that list mustn't
  // empty the one of `b`, and once `a` is gone the alias would point to nothing, so `b` has to get
  // the list in full.
  const text =
    "nodes:\n- node_id: a\n  inputs_from: &links\n  - handle: x\n- node_id: b\n  inputs_from: *links\n";
  const manifest = createManifest("flow", "/flow.yaml", text, true);
  manifest.nodes.peek("a")!.$$.inputs_from.set([]);
  manifest.removeNodes(["a"]);
  expect(manifest.takeText()).toBe("nodes:\n- node_id: b\n  inputs_from:\n  - handle: x\n");
});

test("a package that comes as JSON needs no parser of YAML", () => {
  const inputs = Array.from({ length: 10_000 }, (_, index) => ({
    handle: `h${index}`,
    value: ["a", { b: 1 }],
  }));
  const text = JSON.stringify({ inputs_def: inputs });
  // JSON is read as YAML as well, so one text can go both ways: without `editable` it goes to the
  // JSON parser, with it to the YAML parser, whose tree edits need.
  const timeOf = (editable: boolean) => {
    const workedMs = countWork();
    const manifest = createManifest("task", "/some/task.zv.yaml", text, editable);
    expect(manifest.$.inputs_def.value).toEqual(inputs);
    manifest.dispose();
    return workedMs();
  };
  expect(timeOf(false) * 3).toBeLessThan(timeOf(true));
});

// A text without any fields has no map to write to, so reading it makes an empty one. A comment
// that stands alone must stay above the first field.
test.each(["", "# to come\n\n"])("the file %j takes its first field", (text) => {
  const manifest = createManifest("flow", "/flow.yaml", text, true);
  manifest.$$.title.set("New");
  expect(manifest.takeText()).toBe(`${text}title: New\n`);
});

describe("a text from outside", () => {
  const manifestOf = (text: string) => createManifest("flow", "/flow.yaml", text, true);

  test("is taken, as often as it comes, and doesn't count as an edit", () => {
    const manifest = manifestOf("title: one\nnodes:\n  - node_id: a\n    task: x::y\n");
    const node = manifest.nodes.peek("a");
    const title = node!.$.title;
    manifest.expectText()("title: two\nnodes:\n  - node_id: a\n    title: A\n    task: x::y\n");
    manifest.expectText()("title: three\nnodes:\n  - node_id: a\n    title: B\n");
    // Nothing to save, though the title changed twice: cells that reload from a text don't write
    // to the file's tree. The cell taken before the first text shows the last one.
    expect([manifest.$.title.value, title.value, manifest.takeText()]).toEqual(["three", "B", undefined]);
    expect(manifest.nodes.peek("a")).toBe(node);
  });

  test("gives way to an edit that isn't saved, or was made while it was read", () => {
    const manifest = manifestOf("title: one");
    // Stands for a read that began before the edit and ends after it, so what it brings is older
    // than the edit.
    const late = manifest.expectText();
    manifest.$$.title.set("mine");
    manifest.expectText()("title: theirs");
    late("title: older");
    expect(manifest.takeText()).toBe("title: mine\n");
    // Saving the edit doesn't make this read any newer, so it is still refused. One that begins
    // after the save is taken.
    late("title: older");
    expect(manifest.$.title.value).toBe("mine");
    manifest.expectText()("title: newer");
    expect(manifest.$.title.value).toBe("newer");
  });

  // In turn: a quote that isn't closed, a key that stands twice, a list where fields belong, and
  // an anchor whose value holds its own alias.
  test.each(["title: 'open\nicon: x", "title: a\ntitle: b", "- a list", "a: &a {b: *a}"])(
    "that doesn't parse, as %j, is shown and left alone",
    (text) => {
      const manifest = manifestOf("title: one\nicon: a");
      manifest.expectText()(text);
      // Neither edit may leave a trace. With an error there is no tree to write to: the cell
      // ignores what it is given, and `upsertNodes` returns before it looks at the nodes.
      manifest.$$.icon.set("b");
      manifest.upsertNodes([{ node_id: "a" }]);
      expect(manifest.error$.value).toBeInstanceOf(Error);
      expect(manifest.takeText()).toBeUndefined();
      manifest.expectText()("title: two\n");
      // The same edit works once a text parses. The icon is new in this text, so it is added after
      // the title.
      manifest.$$.icon.set("b");
      expect([manifest.error$.value, manifest.takeText()]).toEqual([undefined, "title: two\nicon: b\n"]);
    },
  );
});

test("a value with thousands of parts is replaced in a moment", () => {
  // Comparing each new key with each old one would take 9000 × 9000, or 81 million, steps for one
  // value. The values change from map to map, from map to list and from list to list, and no key
  // or name stays the same.
  const fields = (mark: string) =>
    Object.fromEntries(Array.from({ length: 9000 }, (_, index) => [`${mark}${index}`, index]));
  const rows = (mark: string) => Array.from({ length: 9000 }, (_, index) => ({ name: mark + index, index }));
  const flow = createManifest(
    "flow",
    "",
    "nodes: [{node_id: a, inputs_from: [{handle: x, value: 1}]}]",
    true,
  );
  const { inputs_from } = flow.nodes.peek("a")!.$$ as { readonly inputs_from: Writable<readonly unknown[]> };
  const workedMs = countWork();
  for (const value of [fields("a"), fields("b"), rows("a"), rows("b")]) {
    inputs_from.set([{ handle: "x", value }]);
  }
  expect(workedMs()).toBeLessThan(10_000);
  expect(parse(flow.takeText()!).nodes[0].inputs_from[0].value).toEqual(rows("b"));
});

// These nodes count just 60,005 words and signs, so it is their number that is refused: 5000 are
// allowed, and 5000 + 1 is more.
test("a flow of more steps than anybody builds isn't opened, and grows no further", () => {
  const nodes = Array.from({ length: 5000 }, (_, index) => ({ node_id: `step${index}` }));
  const flow = createManifest("flow", "/flow", JSON.stringify({ nodes }), true);
  expect(flow.error$.peek()).toBeUndefined();
  expect(() => flow.upsertNodes([{ node_id: "one more" }])).toThrow("no room");
  // The refused call threw before it wrote anything, so no edit waits and this text is taken. It
  // parses, but shows an error for its 5001 nodes.
  flow.expectText()(JSON.stringify({ nodes: [...nodes, { node_id: "one more" }] }));
  expect(flow.error$.peek()).toBeInstanceOf(TooLongError);
});
