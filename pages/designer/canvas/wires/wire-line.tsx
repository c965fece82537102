/*
 * Paints the line that follows the pointer while people draw a connection. Each end is looked up
 * in the flow for its kind, and the two kinds choose the gradient, while flowPath gives the curve.
 */
import type { ConnectionLineComponentProps } from "@xyflow/react";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { type EdgeKind, edgeGradientUrl } from "#/pages/designer/core/edge-kind";
import { readCanvasSource, readCanvasTarget } from "#/pages/designer/core/graph/canvas-edge";
import { edgeKindOfEnd, sourceEnd, targetEnd } from "#/pages/designer/core/graph/edge-end";
import type { CanvasNode } from "../canvas-elements";
import { useDesigner } from "../designer-context";
import { canvasIdOf } from "../element-ids";
import { flowPath } from "./flow-path";

/** The wire while people draw it, in the colours of what would flow through it. */
export function WireLine(line: ConnectionLineComponentProps<CanvasNode>) {
  const designer = useDesigner();
  const { fromX, fromY, fromHandle, toX, toY, toNode, toHandle } = line;
  const { path } = flowPath({
    sourceX: fromX,
    sourceY: fromY,
    sourcePosition: line.fromPosition,
    targetX: toX,
    targetY: toY,
    targetPosition: line.toPosition,
  });
  // A start of unknown kind counts as primitive.
  const start = kindAt(designer, line.fromNode.id, fromHandle.id, fromHandle.type) ?? "primitive";
  // Over no handle, or one whose kind is unknown, the end takes the kind of the start.
  const end = (toNode && toHandle && kindAt(designer, toNode.id, toHandle.id, toHandle.type)) ?? start;
  return (
    <path
      d={path}
      fill="none"
      stroke={edgeGradientUrl(start, end, fromX > toX)}
      strokeWidth={3}
      opacity={0.75}
    />
  );
}

function kindAt(
  designer: DesignerStore,
  elementId: string,
  handle: string | null | undefined,
  type: "source" | "target",
): EdgeKind | undefined {
  if (!handle) return undefined;
  const { flow } = designer;
  // The line knows nodes by their element id, so it is translated before the flow is asked.
  const node = canvasIdOf(designer, elementId);
  // The type of the handle decides, not the direction of drawing: a wire begun at an input has a
  // target as its start.
  const end =
    type === "source"
      ? sourceEnd(flow, readCanvasSource({ source: node, sourceHandle: handle }))
      : targetEnd(flow, readCanvasTarget({ target: node, targetHandle: handle }));
  return end && edgeKindOfEnd(end);
}
