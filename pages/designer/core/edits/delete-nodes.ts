/*
 * Takes a mixed selection of nodes and comments apart, because comments go through their own store
 * and nodes through the flow. It also names such a selection for a question to people.
 */
import { CommentNodeStore } from "../comments/comment-node-store";
import type { DesignerStore } from "../designer-store";
import type { NodeStore } from "../graph/node-store";

type Deletable = NodeStore | CommentNodeStore;

/** Removes nodes with their links, and comments. */
export function deleteNodes(designer: DesignerStore, stores: readonly Deletable[]): void {
  if (!designer.editable) return;
  const { comments, flow } = designer;
  const notes = stores.filter((store) => store instanceof CommentNodeStore);
  // Read while the comments are still there, since their texts are released only after the
  // removal.
  const texts = notes.map(({ ui }) => ui.uiData$.peek());
  comments.change(
    [],
    notes.map(({ nodeId }) => nodeId),
  );
  flow.removeNodes(stores.filter((store) => !notes.includes(store as never)).map(({ nodeId }) => nodeId));
  if (notes.length > 0) flow.packageMeta.releaseTexts(texts);
}

/** What people are asked about before these go. */
export function namesOf(stores: readonly Deletable[]): string {
  // An empty title falls back to the id.
  return stores
    .map((store) => ("meta" in store ? store.meta.$.title : store.$.title).peek() || store.nodeId)
    .join(", ");
}
