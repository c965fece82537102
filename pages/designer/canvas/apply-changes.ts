import type { EdgeChange, NodeChange } from "@xyflow/react";
import { batch } from "#/base/cell";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { removeEdges } from "#/pages/designer/core/edits/connect";
import { deleteNodes } from "#/pages/designer/core/edits/delete-nodes";
import type { CanvasEdge, CanvasNode } from "./canvas-elements";

/** Takes over what people do to nodes on the canvas. Where they may only look, nothing but the look changes. */
export function applyNodeChanges(
  designer: DesignerStore,
  nodes: readonly CanvasNode[],
  changes: readonly NodeChange<CanvasNode>[],
): void {
  const stores = new Map(nodes.map(({ id, data }) => [id, data.store]));
  const removed = new Set(changes.flatMap((change) => (change.type === "remove" ? change.id : [])));
  batch(() => {
    for (const change of changes) {
      const store = "id" in change && !removed.has(change.id) ? stores.get(change.id) : undefined;
      if (!store) continue;
      if (change.type === "select") store.selected$.set(change.selected);
      else if (change.type === "position" && change.position) store.ui.position$.set(change.position);
      else if (change.type === "dimensions" && change.dimensions) store.measured$.set(change.dimensions);
    }
  });
  if (removed.size === 0) return;
  const all = [...designer.nodes.$.peek().values(), ...designer.comments.$.peek().values()];
  deleteNodes(
    designer,
    all.filter(({ elementId }) => removed.has(elementId)),
  );
}

export function applyEdgeChanges(designer: DesignerStore, changes: readonly EdgeChange<CanvasEdge>[]): void {
  const removed = changes.flatMap((change) =>
    change.type === "remove" ? (designer.edges.peek(change.id)?.connection ?? []) : [],
  );
  batch(() => {
    for (const change of changes) {
      if (change.type === "select") designer.edges.peek(change.id)?.selected$.set(change.selected);
    }
  });
  removeEdges(designer, removed);
}
