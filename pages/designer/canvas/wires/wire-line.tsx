import type { ConnectionLineComponentProps } from "@xyflow/react";
import { type EdgeKind, edgeGradientUrl } from "#/pages/designer/core/edge-kind";
import { readCanvasSource, readCanvasTarget } from "#/pages/designer/core/graph/canvas-edge";
import { edgeKindOfEnd, sourceEnd, targetEnd } from "#/pages/designer/core/graph/edge-end";
import type { FlowLike } from "#/pages/flow/model/package/shared-block";
import type { CanvasNode } from "../canvas-elements";
import { useDesigner } from "../designer-context";
import { flowPath } from "./flow-path";

/** The wire while people draw it, in the colours of what would flow through it. */
export function WireLine(line: ConnectionLineComponentProps<CanvasNode>) {
  const { flow } = useDesigner();
  const { fromX, fromY, fromHandle, toX, toY, toNode, toHandle } = line;
  const { path } = flowPath({
    sourceX: fromX,
    sourceY: fromY,
    sourcePosition: line.fromPosition,
    targetX: toX,
    targetY: toY,
    targetPosition: line.toPosition,
  });
  const start = kindAt(flow, line.fromNode.id, fromHandle.id, fromHandle.type) ?? "primitive";
  const end = (toNode && toHandle && kindAt(flow, toNode.id, toHandle.id, toHandle.type)) ?? start;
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
  flow: FlowLike,
  node: string,
  handle: string | null | undefined,
  type: "source" | "target",
): EdgeKind | undefined {
  if (!handle) return undefined;
  const end =
    type === "source"
      ? sourceEnd(flow, readCanvasSource({ source: node, sourceHandle: handle }))
      : targetEnd(flow, readCanvasTarget({ target: node, targetHandle: handle }));
  return end && edgeKindOfEnd(end);
}
