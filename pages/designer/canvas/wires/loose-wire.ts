import type { FinalConnectionState } from "@xyflow/react";
import type { MenuHandle } from "#/pages/designer/core/add-node/add-node-menu";
import type { HalfConnection } from "#/pages/designer/core/canvas-connection";
import { fromCanvasHandleId } from "#/pages/designer/core/canvas-ids";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import type { XYPosition } from "#/pages/designer/core/geometry";
import { canvasIdOf } from "../element-ids";

/** A wire that hangs on one handle only. */
export interface LooseWire {
  readonly half: HalfConnection;
  readonly handle: MenuHandle;
}

/** Who lets a wire go close to where it began has only clicked. */
const leastLength = 50;

/** The wire that people have let go at a point of the flow, if it hangs loose there. */
export function looseWire(
  designer: Pick<DesignerStore, "nodes">,
  state: Pick<FinalConnectionState, "isValid" | "from" | "fromNode" | "fromHandle">,
  end: XYPosition,
): LooseWire | undefined {
  const { isValid, from, fromNode, fromHandle } = state;
  if (isValid || !from || !fromNode || !fromHandle?.id) return undefined;
  if (Math.hypot(end.x - from.x, end.y - from.y) < leastLength) return undefined;
  return wireFrom(canvasIdOf(designer, fromNode.id), fromHandle.id, fromHandle.type);
}

export function wireFrom(nodeId: string, handleId: string, type: "source" | "target"): LooseWire {
  const name = fromCanvasHandleId(handleId);
  return type === "target"
    ? { half: { target: nodeId, targetHandle: handleId }, handle: { name, side: "left" } }
    : { half: { source: nodeId, sourceHandle: handleId }, handle: { name, side: "right" } };
}
