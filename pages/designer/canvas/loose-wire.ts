import type { FinalConnectionState } from "@xyflow/react";
import { fromCanvasHandleId } from "#/pages/designer/core/canvas-ids";
import type { XYPosition } from "#/pages/designer/core/geometry";
import type { LooseWire } from "./menus/add-node-menu";

/** Who lets a wire go close to where it began has only clicked. */
const leastLength = 50;

/** The wire that people have let go at a point of the flow, if it hangs loose there. */
export function looseWire(
  {
    isValid,
    from,
    fromNode,
    fromHandle,
  }: Pick<FinalConnectionState, "isValid" | "from" | "fromNode" | "fromHandle">,
  end: XYPosition,
): LooseWire | undefined {
  if (isValid || !from || !fromNode || !fromHandle?.id) return undefined;
  if (Math.hypot(end.x - from.x, end.y - from.y) < leastLength) return undefined;
  const { id, type } = fromHandle;
  const isInput = type === "target";
  return {
    half: isInput ? { target: fromNode.id, targetHandle: id } : { source: fromNode.id, sourceHandle: id },
    handle: { name: fromCanvasHandleId(id), side: isInput ? "left" : "right" },
  };
}
