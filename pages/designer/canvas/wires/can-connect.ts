/*
 * Decides whether a drawn connection may be made: it refuses a second constant on the same input
 * of a task and lets all else pass.
 */
import type { CanvasConnection } from "#/pages/designer/core/canvas-connection";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { readCanvasSource, readCanvasTarget } from "#/pages/designer/core/graph/canvas-edge";
import { takesConstant } from "#/pages/designer/core/graph/muted-edge";

/** An input of a task takes one value node at most: nobody could tell which of two counts. */
export function canConnect({ edges, flow }: DesignerStore, drawn: CanvasConnection): boolean {
  const [source, target] = [readCanvasSource(drawn), readCanvasTarget(drawn)];
  const isTask = flow.nodes.peek(target.nodeId ?? "")?.manifest.nodeType === "task";
  if (!isTask || !("node_id" in source) || !takesConstant(flow, source)) return true;
  // Node, slot node and handle must all agree, since one handle name can occur under several slot
  // nodes. Known links from sources that aren't constants don't count.
  return !Array.from(edges.$.peek().values(), ({ connection }) => connection).some(
    (known) =>
      known.target.nodeId === target.nodeId &&
      known.target.slotNodeId === target.slotNodeId &&
      known.target.handle === target.handle &&
      "node_id" in known.source &&
      takesConstant(flow, known.source),
  );
}
