/*
 * Turns the selected nodes and comments of a designer into a new subflow block. What depends on
 * the old canvas (looks, ids and the middle) is read first, then the editor converts the flow, and
 * after that the layout is written, the comments go and the new node is placed and selected.
 */
import { nextFreeName } from "#/base/free-name";
import type { CommentNodeStore } from "#/pages/designer/core/comments/comment-node-store";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { middleOf } from "#/pages/designer/core/geometry";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { layoutPathOf } from "#/pages/flow/model/identifiers";
import type { SubflowBlockMeta } from "#/pages/flow/model/package/subflow-block-meta";

/** Makes a subflow block of what is selected, which looks as it did here, and puts one node of the block in its place. */
export async function convertSelectionToSubflow(designer: DesignerStore): Promise<SubflowBlockMeta> {
  const { comments, flow, nodes, services } = designer;
  const { editor, files } = services.project;
  const selected = designer.selected$.peek();
  const chosen = selected.filter((store): store is NodeStore => "meta" in store);
  const notes = selected.filter((store): store is CommentNodeStore => !("meta" in store));
  const looksOf = (stores: readonly (NodeStore | CommentNodeStore)[]) =>
    Object.fromEntries(stores.map(({ nodeId, ui }) => [nodeId, ui.uiData$.peek()]));
  const layout = { nodes: looksOf(chosen), commentNodes: looksOf(notes) };
  // The new node is found below as the one whose id is not in this set, so the ids must be
  // collected before the conversion.
  const before = new Set(nodes.$.peek().keys());
  // Nodes without a position don't count. Two at x 100 and x 300 give x 200.
  const center = middleOf(chosen.flatMap(({ ui }) => ui.position$.peek() ?? []));

  const block = await editor.convertToSubflow(
    flow,
    chosen.map(({ nodeId }) => nodeId),
    freeBlockName(designer),
    chosen.filter(({ run }) => run.previews.size > 0).map(({ nodeId }) => nodeId),
  );
  // The path is known once the block exists. The looks are keyed by node id, which the nodes keep
  // inside the block.
  files.write(layoutPathOf(block.manifestPath), JSON.stringify(layout, undefined, 2));
  comments.change(
    [],
    notes.map(({ nodeId }) => nodeId),
  );
  const added = [...nodes.$.peek().values()].find(({ nodeId }) => !before.has(nodeId));
  added?.ui.position$.set(center);
  if (added) designer.goOnWith([added]);
  return block;
}

function freeBlockName({ flow }: DesignerStore): string {
  const names = flow.packageMeta.sharedBlocks().map(({ manifestName }) => manifestName);
  return nextFreeName("subflow", names);
}
