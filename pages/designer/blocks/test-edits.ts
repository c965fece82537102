import { addNode } from "#/pages/designer/core/add-node/add-node";
import { fromClipboard, toClipboardHtml } from "#/pages/designer/core/clipboard/copied-nodes";
import { copySelectedNodes } from "#/pages/designer/core/clipboard/copy-nodes";
import { pasteNodes } from "#/pages/designer/core/clipboard/paste-nodes";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { removeEdges } from "#/pages/designer/core/edits/connect";
import { deleteNodes } from "#/pages/designer/core/edits/delete-nodes";
import { dropHandle } from "#/pages/designer/core/edits/drop-handle";
import { duplicateNodes } from "#/pages/designer/core/edits/duplicate-nodes";
import { renameNode } from "#/pages/designer/core/edits/rename-node";
import { HandleSectionStore } from "#/pages/designer/core/sections/handle-section-store";
import { connect } from "#/pages/flow/model/links";
import { convertSelectionToSubflow } from "./convert-nodes";

/** A number below another one. */
export type Random = (below: number) => number;
const names = ["a", "b", "c", "x", "leaf"];

function pick<T>(items: Iterable<T>, random: Random): T | undefined {
  const list = [...items];
  return list[random(list.length)];
}

/** A section of handles of some node, or of an end of the flow. */
function anyList({ nodes, ends }: DesignerStore, random: Random): HandleSectionStore | undefined {
  const node = pick([...nodes.$.peek().values(), ...ends.values()], random);
  node?.openSections();
  return pick(
    node?.sections$.peek().filter((section) => section instanceof HandleSectionStore) ?? [],
    random,
  );
}

function connectTwo(designer: DesignerStore, random: Random): void {
  const [from, to] = [pick(designer.nodes.values(), random), pick(designer.nodes.values(), random)];
  const output = pick(from?.meta.$.allOutputHandleNames.peek() ?? [], random);
  const handle = pick(to?.meta.$.allInputHandleNames.peek() ?? [], random);
  if (!output || !handle) return;
  connect(
    designer.flow.manifest,
    { nodeId: to!.nodeId, handle },
    { node_id: from!.nodeId, output_handle: output },
  );
}

/** All that people can do in a designer, for tests that do it at random. */
export const randomEdits: readonly ((designer: DesignerStore, random: Random) => unknown)[] = [
  // Most other edits take links away.
  ...Array.from({ length: 6 }, () => connectTwo),
  (designer, random) => {
    const type = (["value", "condition", "scriptlet", "slot", "comment", "block"] as const)[random(6)]!;
    const data = type === "block" ? "/app/workspace/tasks/brew/task.zv.yaml" : "python";
    return addNode(designer, { type, data }, { x: random(999), y: random(999) });
  },
  (designer, random) => {
    const edge = pick(designer.edges.values(), random);
    if (edge) removeEdges(designer, [edge.connection]);
  },
  (designer, random) => renameNode(designer, pick(designer.nodes.keys(), random) ?? "", `n${random(9)}`),
  (designer, random) => anyList(designer, random)?.addNewHandle(random(2) === 0),
  (designer, random) => anyList(designer, random)?.renameHandle(names[random(5)]!, names[random(5)]!),
  (designer, random) => anyList(designer, random)?.deleteHandle(names[random(5)]!),
  (designer, random) => anyList(designer, random)?.moveHandle(names[random(5)]!, random(3)),
  (designer, random) => anyList(designer, random)?.addGroup(names[random(5)]!),
  (designer, random) => anyList(designer, random)?.toggleGroup(random(2) === 0 ? "Group" : "More"),
  (designer, random) => {
    const row = pick(anyList(designer, random)?.$.handles.peek() ?? [], random);
    if (typeof row === "object") row.context.value$?.set(random(9));
  },
  (designer, random) => {
    const [from, to] = [pick(designer.nodes.keys(), random), pick(designer.nodes.keys(), random)];
    const place = (nodeId = "") => ({ place: { nodeId } });
    const dragged = { ...place(from), side: "right", handle: names[random(5)]! } as const;
    dropHandle(designer, dragged, { ...place(to), section: "inputs" });
  },
  (designer, random) =>
    pick(designer.nodes.values(), random)?.ui.position$.set({ x: random(999), y: random(999) }),
  (designer, random) => void duplicateNodes(designer, [pick(designer.nodes.keys(), random) ?? ""]),
  (designer, random) => {
    select(designer, random);
    const copied = copySelectedNodes(designer);
    if (copied) void pasteNodes(designer, fromClipboard(toClipboardHtml(copied), "")!, { x: 0, y: 0 });
  },
  (designer, random) => {
    select(designer, random);
    deleteNodes(designer, designer.selected$.peek());
  },
  async (designer, random) => {
    select(designer, random);
    if (random(4) === 0 && designer.selected$.peek().length > 0) await convertSelectionToSubflow(designer);
  },
];

function select(designer: DesignerStore, random: Random): void {
  designer.select([...designer.nodes.$.peek().values()].filter(() => random(6) === 0));
}
