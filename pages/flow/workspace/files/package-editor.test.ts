/*
 * Drives the package editor on a small project in which nodes, blocks, slotflows and a script
 * refer to each other. The tests perform an operation and then look at the paths that came and
 * went, at the references and at the texts. `open` builds a fresh project from `texts` and hands
 * its `close` to the hook that runs after each test; the last test needs a larger project and does
 * both itself.
 */
import { afterEach, expect, test } from "vitest";
import { countWork } from "#/base/count-work";
import { workspacePath } from "#/pages/client/workspace-paths";
import { openTestProject } from "../project/test-project";

let close: () => Promise<void>;
afterEach(() => close());

/**
 * `mine` fills one slot and `ours` two, so removing node b frees only the first. Nodes p and q use
 * the same block, as `self::pour` and as plain `pour`. The order of the keys matters too: `went`
 * lists paths in this order, while `came` is sorted.
 */
const texts = {
  "package.zv.yaml": "ui: {blocks: [pour, brew]}",
  "flows/main/flow.zv.yaml": `nodes:
  - {node_id: p, task: "self::pour"}
  - {node_id: b, subflow: "self::brew", slots: [{slot_node_id: s, slotflow: "self::mine"}, {slot_node_id: t, slotflow: "self::ours"}]}
  - {node_id: c, subflow: "self::brew", slots: [{slot_node_id: s, slotflow: "self::ours"}]}
  # Leaves, not bags
  - node_id: script
    title: Count leaves
    task:
      # one by one
      executor: {name: python, options: {entry: scriptlets/a.py}}
      outputs_def: [{handle: out}]
  - {node_id: q, task: pour, inputs_from: [{handle: in, from_node: [{node_id: script, output_handle: out}]}]}
`,
  "flows/main/scriptlets/a.py": "count()",
  "tasks/pour/task.zv.yaml": "title: Pour\ninputs_def: [{handle: in}]",
  "tasks/pour/icon.svg": "<svg/>",
  "subflows/brew/subflow.zv.yaml": "nodes: [{node_id: s, slot: {}}, {node_id: t, slot: {}}]",
  "slotflows/mine/slotflow.zv.yaml": "title: Mine",
  "slotflows/ours/slotflow.zv.yaml": "title: Ours",
};

async function open() {
  const opened = await openTestProject(texts);
  const { editor, files, workspace, project } = opened;
  close = opened.close;
  const { packageMeta } = workspace;
  return {
    editor,
    project,
    packageMeta,
    flow: packageMeta.flows.byName.get("main")!,
    read: (path: string) => files.read(workspacePath(path)),
    /** All paths but those that were there in the beginning, and those that are gone. */
    changes: () => {
      const paths = project.paths().map((path) => path.slice(workspacePath().length + 1));
      return {
        came: paths.filter((path) => !Object.hasOwn(texts, path)).toSorted(),
        went: Object.keys(texts).filter((path) => !paths.includes(path)),
      };
    },
  };
}

test("a block takes its files, its last edit and all who use it along to its new name", async () => {
  const { editor, packageMeta, flow, read, changes } = await open();
  const block = packageMeta.taskBlocks.byName.get("pour")!;
  // Not saved yet when the rename begins, so the copied file has to include this edit.
  block.manifest.$$.title.set("Pour slowly");
  const renamed = await editor.rename(block, "serve");
  expect(changes()).toEqual({
    came: ["tasks/serve/icon.svg", "tasks/serve/task.zv.yaml"],
    went: ["tasks/pour/task.zv.yaml", "tasks/pour/icon.svg"],
  });
  expect(read("tasks/serve/task.zv.yaml")).toContain("title: Pour slowly");
  expect(["p", "q"].map((id) => flow.nodes.get(id)!.$.blockMeta.value)).toEqual([renamed, renamed]);
  // The former name leaves the order of blocks, and `rename` puts no new one in, unlike `create`
  // and `duplicate`.
  expect(packageMeta.manifest.$.ui.peek()).toEqual({ blocks: ["brew"] });

  // `brew` is a subflow block, yet a task block can't have its name either: a name is looked for
  // in the folders of both types.
  await expect(editor.rename(renamed, "brew")).rejects.toThrow("exists");
  await expect(editor.duplicate(renamed, "../x")).rejects.toThrow("Invalid block name");
  expect(packageMeta.taskBlocks.byName.get("serve")).toBe(renamed);
});

test("a block that contains itself leaves nothing under its former name", async () => {
  const { editor, packageMeta, read } = await open();
  const { byName } = packageMeta.subflowBlocks;
  // The copy holds this node too, so its reference must change to the new name before the old
  // block is removed.
  byName.get("brew")!.manifest.upsertNodes([{ node_id: "again", subflow: "self::brew" }]);
  const renamed = await editor.rename(byName.get("brew")!, "steep");
  expect(read("subflows/steep/subflow.zv.yaml")).toContain("subflow: self::steep");
  expect([...byName.values()]).toEqual([renamed]);
});

test("a copy has texts of its own, and copies of the flows in its slots", async () => {
  const { editor, flow, packageMeta, project, read, changes } = await open();
  packageMeta.translations.tables.en.set({ tea: "Tea" });
  flow.manifest.$$.title.set("%tea%");
  const layoutOf = (name: string) => `flows/${name}/.flow.ui.zv.json`;
  project.write(workspacePath(layoutOf("main")), '{"commentNodes": {"c": {"content": "%tea%"}}}');
  const copy = await editor.duplicate(flow, "second");
  packageMeta.translations.setField(copy.manifest.$$.title, "Coffee");
  expect([flow, copy].map(({ $ }) => $.title.peek())).toEqual(["Tea", "Coffee"]);
  // Titles get their keys before layouts do: the copied title takes `tea2`, which leaves `tea3`
  // for the comment.
  expect(JSON.parse(read(layoutOf("second"))!)).toEqual({ commentNodes: { c: { content: "%tea3%" } } });
  const filling = (meta: typeof flow) =>
    ["b", "c"].map((id) => meta.nodes.get(id)!.$.slotProviders.value!.map(({ slotflow }) => slotflow));
  expect(filling(flow)).toEqual([["self::mine", "self::ours"], ["self::ours"]]);
  // `ours` is copied once, though it fills slots of b and c: the second slot finds the copy's name
  // already in the map.
  expect(filling(copy)).toEqual([["self::+slotflow#1", "self::+slotflow#2"], ["self::+slotflow#2"]]);
  expect(read("slotflows/+slotflow#2/slotflow.zv.yaml")).toBe("title: Ours");
  expect(changes().went).toEqual([]);
});

test("a removed node takes the files along that nobody else uses", async () => {
  const { flow, changes } = await open();
  // The files go within this call: the package tells what is left behind, and the editor removes
  // it without a wait.
  flow.removeNodes(["b"]);
  expect(changes().went).toEqual(["slotflows/mine/slotflow.zv.yaml"]);
  flow.removeNodes(["c", "script"]);
  expect(changes().went).toEqual([
    "flows/main/scriptlets/a.py",
    "slotflows/mine/slotflow.zv.yaml",
    "slotflows/ours/slotflow.zv.yaml",
  ]);
});

test("a script becomes a block: its text moves, its links stay, and a taken name changes nothing", async () => {
  const { editor, flow, project, read, changes } = await open();
  const node = flow.nodes.get("script")!;
  await expect(editor.convertToTaskBlock(flow, node, "brew")).rejects.toThrow("exists");
  expect(changes()).toEqual({ came: [], went: [] });
  // A null takes the file away. The conversion must notice this before it writes the block, so
  // that no new file appears and the node stays.
  project.change(new Map([[workspacePath("flows/main/scriptlets/a.py"), null]]));
  await expect(editor.convertToTaskBlock(flow, node, "count")).rejects.toThrow("a.py is missing");
  expect([changes().came, flow.nodes.has("script")]).toEqual([[], true]);
  project.write(workspacePath("flows/main/scriptlets/a.py"), "count()");

  const id = await editor.convertToTaskBlock(flow, node, "count");
  expect(changes()).toEqual({
    came: ["tasks/count/__init__.py", "tasks/count/task.zv.yaml"],
    went: ["flows/main/scriptlets/a.py"],
  });
  expect(read("tasks/count/__init__.py")).toBe("count()");
  expect(read("tasks/count/task.zv.yaml")).toMatch(/^# one by one\nexecutor:\n/);
  // Node q read from the script's node and now reads from the block's node, under the id that the
  // conversion answered.
  expect(flow.nodes.get("q")!.$.handleInputsFrom.value).toMatchObject([{ from_node: [{ node_id: id }] }]);
});

test("nodes become a subflow block with their scripts", async () => {
  const { editor, flow, read, changes } = await open();
  const block = await editor.convertToSubflow(flow, ["script", "q"], "both");
  expect([...block.nodes.keys()]).toEqual(["script", "q"]);
  expect(changes()).toEqual({
    came: ["subflows/both/scriptlets/a.py", "subflows/both/subflow.zv.yaml"],
    went: ["flows/main/scriptlets/a.py"],
  });
  // The script keeps its place relative to the manifest, so `scriptlets/a.py` fits as an entry in
  // the block too.
  expect(read("subflows/both/scriptlets/a.py")).toBe("count()");
  expect(read("subflows/both/subflow.zv.yaml")).toContain("  # Leaves, not bags\n  - node_id: script\n");
});

test("a whole flow becomes a subflow block, and what its nodes use stays", async () => {
  const { editor, flow, project, read, changes } = await open();
  project.write(workspacePath("flows/main/.flow.ui.zv.json"), "{}");
  flow.manifest.$$.title.set("Tea");
  const block = await editor.convertFlow(flow, "tea");
  // Both slotflows stay because the block that uses them is opened before the flow is removed. The
  // other way round nobody would use them for a moment, and they would go with the flow.
  expect(block.nodes.get("b")!.$.slotProviders.value).toHaveLength(2);
  expect(read("subflows/tea/subflow.zv.yaml")).toContain("title: Tea");
  expect(changes()).toEqual({
    came: [".subflow.ui.zv.json", "scriptlets/a.py", "subflow.zv.yaml"].map((name) => `subflows/tea/${name}`),
    went: ["flows/main/flow.zv.yaml", "flows/main/scriptlets/a.py"],
  });
});

test("whoever asks whether a name is free, as a dialog does with each letter, hurries no edit to the files", async () => {
  const { editor, packageMeta, project } = await open();
  packageMeta.taskBlocks.byName.get("pour")!.manifest.$$.title.set("Pour slo");
  expect(() => editor.checkName("task", "pour")).toThrow();
  editor.checkName("task", "serve");
  // The check only looks whether folders exist. If it wrote the edited title out, the task's file
  // would be waiting here to be saved.
  expect(project.saves.unsaved.size).toBe(0);
});

test("a flow with thousands of texts in two languages is copied in a moment", async () => {
  const many = Array.from({ length: 1000 }, (_, index) => index);
  // The x parts the index from the number that a copy's key gets at its end: `tea7x` becomes
  // `tea7x2`.
  const table = JSON.stringify(Object.fromEntries(many.map((index) => [`tea${index}x`, "Tea"])));
  const nodes = many.map((index) => `{node_id: n${index}, title: "%tea${index}x%", values: []}`);
  const opened = await openTestProject({
    "package.zv.yaml": "name: tea",
    "flows/main/flow.zv.yaml": `nodes: [${nodes.join(", ")}]`,
    "zv-locales/en.json": table,
    "zv-locales/zh-CN.json": table,
  });
  close = opened.close;
  const workedMs = countWork();
  const copy = await opened.editor.duplicate(opened.workspace.packageMeta.flows.byName.peek("main")!, "copy");
  // Guards the handling of all titles in one go: a thousand changes, each copying two tables of a
  // thousand entries, would come to two million copied entries.
  expect(workedMs()).toBeLessThan(600);
  expect(copy.nodes.peek("n7")!.manifest.$.title.peek()).toBe("%tea7x2%");
});
