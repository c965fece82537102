import { fromCanvasNodeId, getCanvasNodeKind } from "#/pages/designer/core/canvas-ids";
import type { DesignerStore } from "#/pages/designer/core/designer-store";

// A node and its element on the canvas have the same id, but for those that have got another one while they were shown.

type Nodes = Pick<DesignerStore, "nodes">;

const isNode = (id: string) => getCanvasNodeKind(id) === "manifest_node";

/** The element that shows a node, or an end of the flow. Reads cells. */
export function elementIdOf({ nodes }: Nodes, canvasId: string): string {
  const node = isNode(canvasId) ? nodes.get(fromCanvasNodeId(canvasId)) : undefined;
  return node?.elementId ?? canvasId;
}

export function canvasIdOf({ nodes }: Nodes, elementId: string): string {
  if (!isNode(elementId) || nodes.peek(fromCanvasNodeId(elementId))?.elementId === elementId)
    return elementId;
  const shown = [...nodes.$.peek().values()].find((node) => node.elementId === elementId);
  return shown?.canvasId ?? elementId;
}
