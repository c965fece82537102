/*
 * Tests how designers are opened, closed and carried over when manifests change, how slots get
 * their slotflows, and how a selection becomes a block. The tests work on a small package in which
 * the subflow pot uses the task block brew twice, and they share the list of clean-up steps that
 * open() fills and afterEach empties.
 */
import { afterEach, expect, test } from "vitest";
import type { HandleSectionStore } from "#/pages/designer/core/sections/handle-section-store";
import { openTestDesigners } from "#/pages/designer/core/test-designer";
import type { IdeService } from "#/pages/flow/workspace/ide-service";
import { openSlotflow, renameManifest } from "./block-edits";
import { convertSelectionToSubflow } from "./convert-nodes";
import { Designers } from "./designers";

let close: (() => unknown)[] = [];
afterEach(async () => {
  // In reverse, so the designers are disposed of before the project under them is closed.
  for (const end of close.toReversed()) await end();
  close = [];
});

/**
 * In pot, c takes its input from the output tea of a, and b stands unconnected. The storage holds
 * two views of manifests that don't exist and one entry that is no view.
 */
async function open() {
  const opened = await openTestDesigners({
    ".zavik/.storage.json": JSON.stringify({
      "designer/subflow/gone": {},
      "designer/task/other": {},
      mine: 1,
    }),
    "tasks/brew/task.zv.yaml": "outputs_def: [{handle: tea}]\nslot_nodes: [{node_id: sip, slot: {}}]",
    "subflows/pot/subflow.zv.yaml": `nodes:
  - {node_id: a, task: self::brew}
  - {node_id: b, task: self::brew, inputs_def: [{handle: x}]}
  - {node_id: c, inputs_def: [{handle: in}], inputs_from: [{handle: in, from_node: [{node_id: a, output_handle: tea}]}], conditions: {}}`,
  });
  const paths: string[] = [];
  // Records the paths instead of opening anything, so a test can compare what would have been
  // shown.
  const ide = {
    openResource: async (path: string) => void paths.push(path),
    replaceWorkspaceEditorUri: async (from: string, to: string) => void paths.push(from, to),
  } satisfies IdeService;
  const services = { ...opened.services, ide };
  const designers = new Designers(services);
  close = [opened.project.close, () => designers.dispose()];
  const pot = opened.packageMeta.subflowBlocks.byName.peek("pot")!;
  return { ...opened, services, designers, paths, pot };
}

test("a manifest has one designer until it is closed, deleted or renamed; then it looks the same under its new name", async () => {
  const { designers, services, pot, project } = await open();
  // Creating Designers has already removed the stored views without a manifest, and has left the
  // foreign entry alone.
  expect([...project.storage.items.$.peek().keys()]).toEqual(["mine"]);
  const designer = designers.open(pot);
  expect(designers.open(pot)).toBe(designer);
  designer.view.miniMapExpanded$.set(true);
  designer.nodes.peek("a")!.ui.position$.set({ x: 7, y: 7 });
  const renamed = await renameManifest(services, pot, "kettle");
  // The rename closes the old designer but opens none; the look waits until somebody opens the
  // renamed flow.
  expect(designers.flows.size).toBe(0);
  const again = designers.open(renamed);
  expect([again.view.miniMapExpanded$.peek(), again.nodes.peek("a")!.ui.position$.peek()]).toEqual([
    true,
    { x: 7, y: 7 },
  ]);
});

// The slot is opened four times: twice as sip, once renamed to gulp, and once after it was removed
// and a new slot took the name gulp.
test("a slot gets a slotflow when somebody first looks into it, and keeps it under another id and after its return", async () => {
  const { designers, pot, paths, packageMeta } = await open();
  const designer = designers.open(pot);
  await openSlotflow(designer, "a", "sip");
  await openSlotflow(designer, "a", "sip");
  const brew = packageMeta.taskBlocks.byName.peek("brew")!;
  brew.renameSlot("sip", "gulp");
  await openSlotflow(designer, "a", "gulp");
  brew.removeSlot("gulp");
  brew.addSlot();
  brew.addSlot();
  expect([...brew.nodes.$.peek().keys()]).toEqual(["+slot#1", "+slot#2"]);
  brew.renameSlot("+slot#2", "gulp");
  await openSlotflow(designer, "a", "gulp");
  // The four calls lead to the same path, so no second slotflow was made, and none was replaced in
  // the editor.
  expect(paths).toEqual(Array(4).fill("/app/workspace/slotflows/+slotflow#1/slotflow.zv.yaml"));
  const slotflow = designers.open(packageMeta.slotflows.byName.peek("+slotflow#1")!);
  expect([...slotflow.ends.keys()]).toEqual(["input", "output"]);
});

test("what a slot of a task block gives is its author's to say, in settings that take the place of the block's", async () => {
  const { designers, packageMeta } = await open();
  const brew = packageMeta.taskBlocks.byName.peek("brew")!;
  const { node, slots$ } = designers.openTaskBlock(brew);
  const inputs = slots$.peek()[0]!.findSection<HandleSectionStore>("inputs")!;
  inputs.addNewHandle();
  // The new handle gets the name input and is seen at once in the slot of the block itself.
  expect(brew.nodes.peek("sip")!.$.allInputHandleNames.peek()).toEqual(["input"]);
  expect(node.showSettings$.peek()).toEqual({ scope: "node" });
  const [row] = inputs.$.handles.peek();
  if (typeof row === "object") row.source.isSettingsOpen$!.set(true);
  // Opening the settings of a row closes those of the block, as the two share one place.
  expect(node.showSettings$.peek()).toBeUndefined();
});

test("nodes that become a block stand there as they stood here, and one node takes their place", async () => {
  const { designers, pot } = await open();
  const designer = designers.open(pot);
  const [a, b] = [designer.nodes.peek("a")!, designer.nodes.peek("b")!];
  a.ui.position$.set({ x: 100, y: 0 });
  b.ui.position$.set({ x: 300, y: 0 });
  designer.select([a, b]);
  const block = await convertSelectionToSubflow(designer);
  // Only c is left of the old nodes, beside the first node of the new block.
  expect([...designer.nodes.$.peek().keys()]).toEqual(["c", `${block.manifestName}#1`]);
  expect(designer.selected$.peek()[0]!.ui.position$.peek()).toEqual({ x: 200, y: 0 });
  // The output of the block is named in, after the input of c that it feeds.
  expect([...designer.edges.$.peek().keys()]).toEqual([`node(${block.manifestName}#1:in) → node(c:in)`]);
  expect(designers.open(block).nodes.peek("b")!.ui.position$.peek()).toEqual({ x: 300, y: 0 });
});
