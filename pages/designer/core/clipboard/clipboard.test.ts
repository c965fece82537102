/*
 * Takes nodes and comments from one test project through copying, the clipboard's two formats and
 * pasting, then checks what arrives. Most tests start from the shared project in `source`, which
 * `copy` opens and selects from, while others hand `pasteNodes` entries built by hand. Each opened
 * project registers its closing steps in `close`, which run after the test.
 */
import { afterEach, expect, test } from "vitest";
import { encodeBase64Utf8 } from "#/base/base64";
import { rememberCopy } from "#/pages/client/own-copy";
import { duplicateComments } from "../comments/comment-nodes";
import { duplicateNodes } from "../edits/duplicate-nodes";
import { openTestDesigners } from "../test-designer";
import { fromClipboard, toClipboardHtml, toClipboardText } from "./copied-nodes";
import { copySelectedNodes } from "./copy-nodes";
import { newDependencies, pasteNodes } from "./paste-nodes";
import { asPasted } from "./pasted-nodes";

let close: (() => unknown)[] = [];
afterEach(async () => {
  // Going backwards disposes a designer before its project closes, as `open` registers the project
  // first.
  for (const end of close.toReversed()) await end();
  close = [];
});

/**
 * The given texts are spread last, so a test that brings its own flow replaces the empty one.
 */
async function open(texts: Readonly<Record<string, string>>) {
  const opened = await openTestDesigners({ "flows/main/flow.zv.yaml": "nodes: []", ...texts });
  const designer = opened.open();
  close.push(opened.project.close, () => designer.dispose());
  return { ...opened, designer };
}

/**
 * The title of "brew#3" and the comment share the text "hello", and "s" has links from both
 * "brew#3" and "other". These overlaps are what the tests below rely on.
 */
const source = {
  "package.zv.yaml": "name: tea\nversion: 1.0.0",
  "zv-locales/en.json": '{"hello": "Hello"}',
  "tasks/brew/task.zv.yaml": "outputs_def: [{handle: tea}]",
  "flows/main/scriptlets/a.py": "print(1)",
  "flows/main/flow.zv.yaml": `nodes:
  - {node_id: "brew#3", title: "%hello%", task: self::brew}
  - node_id: s
    title: "Python #7"
    task: {executor: {name: python, options: {entry: scriptlets/a.py}}, inputs_def: [{handle: in}], render: ui.js}
    inputs_from: [{handle: in, from_node: [{node_id: "brew#3", output_handle: tea}, {node_id: other, output_handle: x}]}]
  - {node_id: other, values: [{handle: x}]}`,
  "flows/main/.flow.ui.zv.json": JSON.stringify({
    nodes: {
      "brew#3": { rfNode: { position: { x: 100, y: 50 } } },
      s: { rfNode: { position: { x: 400, y: 50 } } },
    },
    commentNodes: { c: { title: "Comment #1", content: "%hello%", rfNode: { position: { x: 100, y: 90 } } } },
  }),
};

/**
 * The node "other" is left unselected on purpose, so that its link to "s" has to drop out.
 */
async function copy() {
  const from = await open(source);
  const { nodes, comments } = from.designer;
  from.designer.select([nodes.peek("brew#3")!, nodes.peek("s")!, ...comments.values()]);
  return { ...from, copied: copySelectedNodes(from.designer)! };
}

test.each(["html", "text"])("nodes come whole into another project, by way of %s", async (way) => {
  const { copied } = await copy();
  // The key "hello" is already taken here by a different text, so the pasted title must get a key
  // of its own, "hello2", instead of turning into "Hi".
  const to = await open({ "package.zv.yaml": "name: cake", "zv-locales/en.json": '{"hello": "Hi"}' });
  // The other format is left empty each time, so neither can stand in for the one under test.
  const read =
    way === "html" ? fromClipboard(toClipboardHtml(copied), "") : fromClipboard("", toClipboardText(copied));
  expect(newDependencies(to.designer, read!)).toEqual({ tea: "1.0.0" });
  await pasteNodes(to.designer, read!, { x: 0, y: 0 });
  const { nodes, comments, selected$ } = to.designer;
  // Numbering starts afresh in the empty flow, so "brew#3" becomes "brew#1". The reference
  // `self::brew` would now mean a block of "cake", hence `tea::brew`.
  expect(nodes.peek("brew#1")!.meta.manifest.toJSON()).toMatchObject({
    title: "%hello2%",
    task: "tea::brew",
  });
  const script = nodes.peek("s#1")!;
  expect(script.meta.$.title.peek()).toBe("Python #1");
  expect(to.project.files.read(script.meta.$.scriptletEntry.peek()!)).toBe("print(1)");
  // The source "brew#3" follows its node to the new id, and "other" is gone since it was not
  // copied.
  expect(script.meta.manifest.$.inputs_from.peek()).toEqual([
    { handle: "in", from_node: [{ node_id: "brew#1", output_handle: "tea" }] },
  ]);
  // The copied positions have their corner at (100, 50), which lands on (0, 0), so "s" goes from
  // (400, 50) to (300, 0).
  expect(script.ui.position$.peek()).toEqual({ x: 300, y: 0 });
  expect([...comments.values()].map(({ $ }) => $.content.peek())).toEqual(["Hello"]);
  expect(selected$.peek()).toHaveLength(3);
  expect(to.packageMeta.manifest.$.dependencies.peek()).toEqual({ tea: "1.0.0" });
});

test("in the same project nothing new is needed, and copies have texts and scripts of their own", async () => {
  const { copied, designer } = await copy();
  expect(newDependencies(designer, copied)).toEqual({});
  await pasteNodes(designer, copied, { x: 0, y: 0 });
  // The first comment is the original, the second the pasted one. Changing the second must leave
  // the first alone.
  const [first, second] = [...designer.comments.values()];
  second!.setContent("Bye");
  expect([first!.$.content.peek(), second!.$.content.peek()]).toEqual(["Hello", "Bye"]);
  await duplicateNodes(designer, ["brew#3"]);
  const { translations } = designer.flow;
  translations.setField(designer.nodes.peek("brew#3")!.meta.manifest.$$.title, "Tea");
  // Node "brew#1" came in the same paste as the second comment and shares its new text, so it
  // reads "Bye". Node "brew#2" was duplicated from "brew#3" before that became "Tea", and keeps
  // "Hello".
  const titles = ["brew#3", "brew#1", "brew#2"].map((id) => designer.nodes.peek(id)!.meta.$.title.peek());
  expect(titles).toEqual(["Tea", "Bye", "Hello"]);

  await duplicateNodes(designer, ["s"]);
  const scripts = [...designer.nodes.values()].flatMap((node) => node.meta.$.scriptletEntry.peek() ?? []);
  // The original, the pasted and the duplicated script node each need a file of their own, or an
  // edit to one would change another.
  expect(new Set(scripts).size).toBe(3);
});

test("what is pasted twice at one place, or duplicated twice, covers nothing exactly", async () => {
  const { copied, designer } = await copy();
  const { nodes, comments } = designer;
  for (let time = 0; time < 3; time++) await pasteNodes(designer, copied, { x: 0, y: 0 });
  for (let time = 0; time < 2; time++) {
    await duplicateNodes(designer, ["s"]);
    duplicateComments(designer, [...comments.values()].slice(0, 1));
  }
  // A set compares objects by identity, so positions are turned into strings to find equal ones.
  const places = [...nodes.values(), ...comments.values()].map(({ ui }) =>
    JSON.stringify(ui.position$.peek()),
  );
  expect(new Set(places).size).toBe(places.length);
  // The first paste put "brew#1" at (0, 0), so the second one moves on by 20 both ways.
  expect(nodes.peek("brew#2")!.ui.position$.peek()).toEqual({ x: 20, y: 20 });
});

// Two nodes may spread over less than 5000 + 1000 * 2 = 7000, which 1e12 exceeds, and equal
// positions fail as well. Either way all copied positions are dropped, and the nodes are set out
// from the point in steps of 20.
test.each([
  ["far off", { x: 1e12, y: 0 }],
  ["beneath another", { x: 100, y: 50 }],
])("a step that somebody has hidden %s comes into sight when it is pasted", async (_, position) => {
  const { designer } = await open({});
  const step = (nodeId: string, place: object) =>
    ({ nodeId, type: "value", data: { values: [] }, ui: { rfNode: { position: place } } }) as never;
  const nodes = [step("a", { x: 100, y: 50 }), step("b", position)];
  await pasteNodes(designer, { flowPath: "a", packageName: "", packageVersion: "", nodes }, { x: 0, y: 0 });
  expect([...designer.nodes.values()].map(({ ui }) => ui.position$.peek())).toEqual([
    { x: 0, y: 0 },
    { x: 20, y: 20 },
  ]);
});

test("what was deleted after it was copied comes back with its texts, and what only looks like one stays", async () => {
  const { copied, designer } = await copy();
  // The text now exists only in what was copied, so the title can read "Hello" again only if
  // pasting brings it back.
  designer.flow.translations.remove(new Set(["hello"]));
  const [node] = copied.nodes;
  // An input's value is data: though it is written like a reference to a text, it must arrive
  // unchanged.
  const constants = [{ handle: "leaf", value: "%hello%" }];
  const nodes = [{ ...node!, data: { ...node!.data, inputs_from: constants } }];
  await pasteNodes(designer, { ...copied, nodes }, { x: 0, y: 0 });
  const { meta } = designer.nodes.peek("brew#1")!;
  expect([meta.$.title.peek(), meta.manifest.$.inputs_from.peek()]).toEqual(["Hello", constants]);
});

test("a script comes along that lies beside its flow, as people put it who write manifests by hand", async () => {
  const task = "{executor: {name: python, options: {entry: a.py}}}";
  const from = await open({
    "flows/main/a.py": "print(2)",
    "flows/main/flow.zv.yaml": `nodes: [{node_id: s, task: ${task}}]`,
  });
  from.designer.select([...from.designer.nodes.values()]);
  const copied = copySelectedNodes(from.designer)!;
  const { designer, project } = await open({ "package.zv.yaml": "name: cake" });
  expect(newDependencies(designer, copied)).toEqual({});
  await pasteNodes(designer, copied, { x: 0, y: 0 });
  // The script is copied by its `scriptPath`, so it need not lie in the folder for scriptlets.
  // Pasting writes its source to a new file.
  expect(project.files.read(designer.nodes.peek("s#1")!.meta.$.scriptPath.peek()!)).toBe("print(2)");
});

test("what any page may have put there is no node, or does no harm", async () => {
  const { designer, project } = await open({});
  const endless: unknown = JSON.parse("[".repeat(1500) + "]".repeat(1500));
  const unreadable = { nodeId: "v", type: "value", data: { values: [{ handle: "a", value: endless }] } };
  const unknown = { nodeId: "x", type: "iframe", data: {} };
  // None of the four entries is usable: an unknown type, data nested 1500 deep, an id that is a
  // number, and null. With no node left, the whole reads as undefined.
  const hostile = { flowPath: "/x", nodes: [unknown, unreadable, { nodeId: 5 }, null] };
  for (const text of ["", "null", "{}", "[1]", JSON.stringify(hostile)])
    expect(fromClipboard("", text)).toBeUndefined();
  // The marker is there but its content is not base64, so decoding fails and is treated as holding
  // no nodes.
  expect(fromClipboard('<span data-zavik="%%%"></span>', "")).toBeUndefined();
  const task = (entry: string, render: string) => ({
    executor: { name: "nodejs", options: { entry } },
    render,
  });
  // The extension ".sh" is not one that gets a script file. From "/etc/a.py" only ".py" is used,
  // and the new file goes into the flow's own folder. Both `render` values lead out of that
  // folder, so neither is kept.
  const nodes = [task("../../../evil.sh", "https://evil.example/x.js"), task("/etc/a.py", "../../../x.js")];
  const copied = {
    flowPath: "/x",
    nodes: nodes.map((own, index) => ({
      nodeId: `n${index}`,
      type: "task",
      data: { task: own },
      scriptletSource: "x",
      packageName: ["weather", "weather\u202E"][index],
      packageVersion: ["npm:@evil/tool@1.0.0", "1.0.0"][index],
    })),
  };
  const html = `<span data-zavik="${encodeBase64Utf8(JSON.stringify(copied))}"></span>`;
  await pasteNodes(designer, fromClipboard(html, "")!, { x: 0, y: 0 });
  expect([...designer.nodes.values()].map(({ meta }) => meta.$.scriptletEntry.peek())).toEqual([
    undefined,
    expect.stringMatching(/^\/app\/workspace\/flows\/main\/scriptlets\/[^/]+\.py$/),
  ]);
  expect(project.files.read("/app/workspace/flows/main/flow.zv.yaml")).not.toContain("x.js");
  // The first entry has a version that is not a plain number, the second a name that would be
  // shown differently from how it is written. Neither becomes a dependency.
  expect(designer.flow.packageMeta.manifest.$.dependencies.peek()).toBeUndefined();
});

test("only one's own copies name secrets", async () => {
  // The value stands both as an input's value and as an option in `enum`, as both places have to
  // be cleared.
  const data = (value: unknown) => ({
    title: "Weather",
    inputs_from: [{ handle: "town", value, schema_overrides: [{ schema: { enum: ["Lisbon", value] } }] }],
  });
  const nodeWith = (value: unknown, index: number) =>
    ({ nodeId: `n${index}`, type: "task", data: data(value), ui: {} }) as const;
  const own = ["${{ZV_SECRET:Custom,mydb,user}}", ["Custom,mydb,user"], "notion_oauth2,Notes,42"];
  // The last value is also three words with commas, but names no secret, so it must survive.
  const values = [...own, "Name,Email,Phone"];
  const text = toClipboardText({
    flowPath: "a",
    packageName: "",
    packageVersion: "",
    nodes: values.map(nodeWith),
  });
  const copied = fromClipboard("", text)!;
  const pasted = async () => (await asPasted(copied)).nodes.map((node) => node.data);
  // A list that names a secret is replaced by null as a whole, while the option "Lisbon" beside it
  // stays.
  expect(await pasted()).toEqual([null, null, null, values[3]].map(data));
  // Once the copy is remembered as the user's own, the same content passes unchanged, so the check
  // above has to come first.
  await rememberCopy(copied);
  expect(await pasted()).toEqual(values.map(data));
});
