/*
 * Checks that an open designer, the manifest and layout files of its flow, and the edits people
 * make stay in step. All tests but the last start from `open`, which builds a small project out of
 * texts; the last needs a registry that answers late, so it opens its own. From there a test edits
 * through the designer's functions, hands the manifest a new text, or writes the layout file as
 * another window would, then reads the stores or the file back. What must end afterwards is kept
 * in the shared `close` list, which opening replaces, so a test adds to it only after opening.
 */
import { afterEach, expect, test, vi } from "vitest";
import { sendEvent } from "#/base/callable-event";
import { toCanvasHandleId, toCanvasNodeId } from "./canvas-ids";
import { createComment, duplicateComments } from "./comments/comment-nodes";
import type { DesignerStore } from "./designer-store";
import { connectDrawn, removeEdges } from "./edits/connect";
import { deleteNodes } from "./edits/delete-nodes";
import { duplicateNodes } from "./edits/duplicate-nodes";
import { relayout } from "./edits/relayout";
import { renameNode } from "./edits/rename-node";
import { openTestDesigners } from "./test-designer";

const flowPath = "flows/main/flow.zv.yaml";
const layoutPath = "flows/main/.flow.ui.zv.json";
/**
 * Node b has a constant "x" beside its link from a, so tests can tell whether removing or copying
 * a link leaves the constant alone.
 */
const flowText = `nodes:
  - node_id: a
    title: "A #1"
    values: [{handle: out, json_schema: {type: string}}]
  - node_id: b
    inputs_def: [{handle: in, json_schema: {type: string}}]
    inputs_from: [{handle: in, value: x, from_node: [{node_id: a, output_handle: out}]}]
    conditions: {cases: [{handle: yes}]}
`;
/**
 * Holds more than positions, such as a's collapsed sections and b's width, so that a save which
 * drops the rest of a node's entry is noticed.
 */
const layoutText = JSON.stringify({
  nodes: {
    a: { rfNode: { position: { x: 1, y: 2 } }, sections: { value: { collapsed: { out: { "[]": true } } } } },
    b: { contentWidth: 500, rfNode: { position: { x: 900, y: 2 } } },
  },
  commentNodes: { "+comment-1": { title: "Comment #1", content: "Tea" } },
});

let close: (() => unknown)[] = [];
afterEach(async () => {
  // Goes backwards, so subscriptions end before the designer, and the designer before the project
  // whose files and saves it uses.
  for (const end of close.toReversed()) await end();
  close = [];
});

async function open(texts: Readonly<Record<string, string>> = {}) {
  // Texts given by a test come last in the spread, so they take the place of the usual manifest or
  // layout at the same path.
  const opened = await openTestDesigners({ [flowPath]: flowText, [layoutPath]: layoutText, ...texts });
  const designer = opened.open();
  close = [opened.project.close, () => designer.dispose()];
  const read = (path: string) => opened.project.files.read(`/app/workspace/${path}`);
  return { ...opened, designer, read, layout: () => JSON.parse(read(layoutPath)!) };
}

const positionOf = (designer: DesignerStore, id: string) => designer.nodes.peek(id)?.ui.position$.peek();
const edgesOf = (designer: DesignerStore) => [...designer.edges.$.peek().keys()];
const drawn = {
  source: toCanvasNodeId("a"),
  sourceHandle: toCanvasHandleId("out"),
  target: toCanvasNodeId("b"),
};

test("whoever follows what is selected hears of a choice once, however many nodes it takes in", async () => {
  const { designer } = await open();
  const told = vi.fn();
  close.push(designer.selected$.subscribe(told));
  // Selecting first clears what was selected, then sets each node's own cell. Without the batch
  // around both, two nodes would mean two calls.
  designer.select([...designer.nodes.values()]);
  expect(told).toHaveBeenCalledOnce();
});

test("whoever follows links and files hears once of all that change with a node's name, with nodes, and with the flow", async () => {
  const users = ["b", "c", "d", "e"];
  const { designer, project } = await open({
    [flowPath]: JSON.stringify({
      nodes: [
        { node_id: "a", values: [{ handle: "out" }] },
        ...users.map((id) => ({
          node_id: id,
          task: {
            executor: { name: "python", options: { entry: `scriptlets/${id}.py` } },
            inputs_def: [{ handle: "in" }],
          },
          inputs_from: [{ handle: "in", from_node: [{ node_id: "a", output_handle: "out" }] }],
        })),
      ],
    }),
    ...Object.fromEntries(users.map((id) => [`flows/main/scriptlets/${id}.py`, "pass"])),
  });
  const [edges, files] = [vi.fn(), vi.fn()];
  close.push(designer.edges.subscribe(edges), project.project.files.subscribe(files));
  renameNode(designer, "a", "z");
  // The last call must bring all four links of z together, one for each of b, c, d and e.
  expect(edges.mock.lastCall![0].came).toHaveLength(4);
  expect(edges.mock.calls.length).toBeLessThan(3); // the node itself goes before its links follow
  // Forgets what the renaming wrote, so that only the removal is counted below.
  files.mockClear();
  designer.flow.removeNodes(["b", "c"]);
  // Calls in which no file went are left out. What remains must be a single call that names both
  // scripts, not one call for each node.
  expect(files.mock.calls.filter(([{ went }]) => went.length > 0)).toMatchObject([[{ went: { length: 2 } }]]);
  edges.mockClear();
  designer.dispose();
  // The links of d and e are still there at this point, and both must go in one call.
  expect(edges).toHaveBeenCalledOnce();
});

test("a flow opens as it was left, and opening it writes nothing", async () => {
  const { designer, read, layout } = await open();
  expect(positionOf(designer, "b")).toEqual({ x: 900, y: 2 });
  expect(edgesOf(designer)).toEqual(["node(a:out) → node(b:in)"]);
  expect([...designer.comments.values()].map(({ $ }) => $.content.peek())).toEqual(["Tea"]);
  // Compares the raw text, since even a save with equal data but other spacing would count as a
  // write.
  expect(read(layoutPath)).toBe(layoutText);
  designer.nodes.peek("a")!.ui.position$.set({ x: 5, y: 5 });
  const { nodes } = JSON.parse(layoutText);
  // Only a's position may differ: its collapsed sections and the whole entry of b must come
  // through the save unchanged.
  expect(layout().nodes).toEqual({ a: { ...nodes.a, rfNode: { position: { x: 5, y: 5 } } }, b: nodes.b });
});

test("a manifest that can't be read for a moment costs no position, and neither does closing at once", async () => {
  const { designer, project, read, layout } = await open();
  designer.nodes.peek("a")!.ui.position$.set({ x: 7, y: 7 });
  const { manifest } = designer.flow;
  // The bracket is never closed, so this can't be parsed. The layout's `canSave` is false while
  // the manifest has an error, which keeps nodes that seem gone from being saved as gone.
  manifest.expectText()("nodes: [{node_id: a");
  expect(JSON.parse(read(layoutPath)!).nodes.b).toBeDefined();
  manifest.expectText()(flowText);
  expect([positionOf(designer, "a"), positionOf(designer, "b")]).toEqual([
    { x: 7, y: 7 },
    { x: 900, y: 2 },
  ]);
  designer.nodes.peek("b")!.ui.position$.set({ x: 8, y: 8 });
  designer.dispose();
  // Carries out the saves that still wait. The move of b was made just before the designer ended
  // and must be among them, while the end of the designer itself must not remove b's entry.
  project.project.saves.collect();
  expect(layout().nodes.b.rfNode.position).toEqual({ x: 8, y: 8 });
});

test("a layout that nobody can read is put aside with its comments", async () => {
  const { designer, read } = await open({ [layoutPath]: '{"commentNodes": {' });
  // With no stored position b gets a computed place. The layout starts again as an empty object,
  // and the unreadable text is found under the "broken" name below.
  expect([positionOf(designer, "b"), read(layoutPath)]).toEqual([{ x: 600, y: 0 }, "{}"]);
  createComment(designer, { x: 0, y: 0 });
  // No comment was left to count from, so the highest number is 0 and the new title gets 1.
  expect(read(layoutPath)).toContain("Comment #1");
  expect(read("flows/main/.flow.broken.ui.zv.json")).toBe('{"commentNodes": {');
});

test("the canvas shows what another window has changed, with the comments that are there by now", async () => {
  const { designer, project, read, layout } = await open();
  const deleted = createComment(designer, { x: 0, y: 0 });
  deleteNodes(designer, [deleted]);
  const { nodes } = JSON.parse(layoutText);
  const theirs = {
    nodes: {
      ...nodes,
      a: { rfNode: { position: { x: 3, y: 3 } } },
      c: { rfNode: { position: { x: 9, y: 9 } } },
    },
    // One has gone, and another came back: somebody was writing in it when it was deleted here.
    commentNodes: { "+comment-2": { content: "Milk" }, [deleted.nodeId]: { content: "Coffee" } },
  };
  project.files.write(`/app/workspace/${layoutPath}`, JSON.stringify(theirs));
  // Taking over the text of another window must not write it back, or two windows could answer
  // each other's saves.
  expect(read(layoutPath)).toBe(JSON.stringify(theirs));
  // The layout had a place for c before the manifest had the node. It must be kept until then and
  // used now.
  designer.flow.upsertNodes([{ node_id: "c", values: [] }]);
  expect([positionOf(designer, "a"), positionOf(designer, "c")]).toEqual([
    { x: 3, y: 3 },
    { x: 9, y: 9 },
  ]);
  // The comment deleted here has no store any more, so it gets a new one from the layout's data
  // and shows "Coffee". "+comment-1" isn't in their text and goes.
  expect([...designer.comments.values()].map(({ $ }) => $.content.peek())).toEqual(["Milk", "Coffee"]);
  expect(Object.keys(layout().nodes)).toEqual(["a", "b", "c"]);
  expect(Object.keys(layout().commentNodes)).toEqual(["+comment-2", deleted.nodeId]);
});

test("people go on in a node whose kind others have changed, and in one whose id they have used", async () => {
  const { designer, project } = await open();
  const { manifest } = designer.flow;
  const before = designer.nodes.peek("a")!;
  designer.select([before]);
  before.showSettings$.set({ scope: "node" });
  // The pattern stops at the end of the line and replaces the first match alone, so a turns from a
  // value node into a condition node and b stays as it is.
  const ownText = flowText.replace(/values: .*/, "conditions: {cases: [{handle: out}]}");
  manifest.expectText()(ownText);
  const own = designer.nodes.peek("a")!;
  expect([own.selected$.peek(), own.showSettings$.peek()]).toEqual([true, { scope: "node" }]);

  const renamed = [{ manifestPath: designer.flow.manifestPath, from: "a", to: "c" }];
  // The renaming has to be told before the new text arrives. Otherwise the designer would see a go
  // and an unrelated c come.
  sendEvent(project.project.onJoined, { files: new Map(), gaveWay: [], moved: [], renamed });
  // The old id is taken at once by a new node of somebody else, so matching by id alone would give
  // that one the selection and settings.
  manifest.expectText()(`${ownText.replace("node_id: a\n", "node_id: c\n")}  - {node_id: a, values: []}\n`);
  const [ours, theirs] = ["c", "a"].map((id) => designer.nodes.peek(id)!);
  expect([ours!.selected$.peek(), theirs!.selected$.peek()]).toEqual([true, false]);
  // The element id stays that of the former a, and the new a must get another, or two nodes would
  // share one.
  expect([ours!.elementId, positionOf(designer, "c")]).toEqual([own.elementId, { x: 1, y: 2 }]);
  expect(theirs!.elementId).not.toBe(own.elementId);
});

test("a node that others have renamed and moved stands where they have put it", async () => {
  const { designer, project } = await open();
  const renamed = [{ manifestPath: designer.flow.manifestPath, from: "a", to: "c" }];
  sendEvent(project.project.onJoined, { files: new Map(), gaveWay: [], moved: [], renamed });
  const theirs = { nodes: { c: { rfNode: { position: { x: 7, y: 7 } } } } };
  // Their layout arrives before the manifest names c. Its place must win over the {1, 2} that a
  // would hand on.
  project.files.write(`/app/workspace/${layoutPath}`, JSON.stringify(theirs));
  designer.flow.manifest.expectText()(flowText.replace("node_id: a\n", "node_id: c\n"));
  expect(positionOf(designer, "c")).toEqual({ x: 7, y: 7 });
});

test("links go where they are drawn, once, and nowhere else", async () => {
  const { designer } = await open();
  const { manifest } = designer.flow;
  // This link exists already: drawing it again succeeds, but the count below stays at 1.
  expect(connectDrawn(designer, { ...drawn, targetHandle: toCanvasHandleId("in") })).toBe(true);
  expect(connectDrawn(designer, { ...drawn, targetHandle: toCanvasHandleId("gone") })).toBe(false);
  expect(edgesOf(designer)).toHaveLength(1);
  removeEdges(
    designer,
    [...designer.edges.values()].map(({ connection }) => connection),
  );
  expect(edgesOf(designer)).toEqual([]);
  // The input keeps its entry and its constant; only the list of sources is emptied.
  expect(manifest.nodes.peek("b")!.$.inputs_from.peek()).toEqual([
    { handle: "in", value: "x", from_node: [] },
  ]);
});

test("copies stand beside their nodes with their constants, and are what is selected", async () => {
  const { designer } = await open();
  designer.select([designer.nodes.peek("a")!]);
  await duplicateNodes(designer, ["a", "b"]);
  const copy = designer.nodes.peek("b#1")!;
  expect(copy.meta.manifest.toJSON()).toMatchObject({ inputs_from: [{ handle: "in", value: "x" }] });
  // b stood at {900, 2}, and its copy stands 50 further in both directions, at {950, 52}, with the
  // same width.
  expect([copy.ui.position$.peek(), copy.ui.contentWidth$.peek()]).toEqual([{ x: 950, y: 52 }, 500]);
  expect(designer.nodes.peek("a#1")!.meta.$.title.peek()).toBe("A #1");
  expect(designer.selected$.peek().map(({ nodeId }) => nodeId)).toEqual(["a#1", "b#1"]);
  const copies = duplicateComments(designer, [...designer.comments.values()].slice(0, 1));
  expect(copies.map(({ $ }) => $.content.peek())).toEqual(["Tea"]);
});

test("a node goes on under its new id, with its links; one that is deleted takes them along", async () => {
  const { designer } = await open();
  designer.nodes.peek("a")!.selected$.set(true);
  designer.nodes.peek("a")!.showSettings$.set({ scope: "node" });
  // The id b is taken, so nothing is renamed, and a can still be renamed in the next step.
  expect(renameNode(designer, "a", "b")).toBe(false);
  expect(renameNode(designer, "a", "c")).toBe(true);
  const renamed = designer.nodes.peek("c")!;
  expect([renamed.ui.position$.peek(), renamed.selected$.peek(), renamed.showSettings$.peek()]).toEqual([
    { x: 1, y: 2 },
    true,
    { scope: "node" },
  ]);
  expect(edgesOf(designer)).toEqual(["node(c:out) → node(b:in)"]);
  deleteNodes(designer, [renamed, ...designer.comments.values()]);
  // Only b is left. The link went with c, though b, at its other end, is still there.
  expect([edgesOf(designer), designer.nodes.size, designer.comments.size]).toEqual([[], 1, 0]);
});

test("nodes are put in order along their links", async () => {
  const { designer } = await open();
  // No canvas draws the nodes here, so their sizes are set by hand for the layout to work with.
  for (const node of designer.nodes.values()) node.measured$.set({ width: 100, height: 50 });
  relayout(designer);
  const [a, b] = [positionOf(designer, "a")!, positionOf(designer, "b")!];
  // Both stand in one row, and b begins beyond a's right edge, which is 100 from where a begins.
  expect([a.y, b.x > a.x + 100]).toEqual([b.y, true]);
});

test("a node whose package is on its way waits for it and stands where it stood, and needs its service", async () => {
  let answer: () => void;
  // Holds back the registry's answers until the test calls `answer`, so that the state in between
  // can be looked at.
  const isAnswered = new Promise<void>((resolve) => (answer = resolve));
  const registry = {
    getPackageInfo: async (name: string) => {
      await isAnswered;
      const block = { type: "task", blockName: "brew" } as never;
      const info = { packageName: name, packageVersion: "1.0.0", packageId: `${name}-1.0.0` };
      // Only the tea package is found. For "gone" the answer is undefined, which must end as
      // "missing" rather than "installing".
      return name === "@connector/tea"
        ? { ...info, title: "", description: "", icon: "", blocks: [block] }
        : undefined;
    },
  };
  const opened = await openTestDesigners(
    {
      "package.zv.yaml": 'dependencies: {"@connector/tea": 1.0.0, gone: 1.0.0}',
      [flowPath]: 'nodes: [{node_id: a, task: "@connector/tea::brew"}, {node_id: b, task: gone::x}]',
      [layoutPath]: layoutText,
    },
    {},
    { registry },
  );
  const designer = opened.open();
  close = [opened.project.close, () => designer.dispose()];
  const problems = () => [...designer.nodes.values()].map(({ problem$ }) => problem$.peek());
  expect(problems()).toEqual(["installing", "installing"]);
  answer!();
  await vi.waitFor(() => expect(problems()).toEqual([undefined, "missing"]));
  expect(positionOf(designer, "a")).toEqual({ x: 1, y: 2 });
  // The same node is read after each change: without a connection to its service it has an error,
  // with one it has none.
  const hasError = [false, true].map((isConnected) => {
    opened.project.connectors.setConnection("tea", isConnected);
    return designer.nodes.peek("a")!.hasError$.peek();
  });
  expect(hasError).toEqual([true, false]);
});
