/*
 * Translates links between the flow's form, with node ids and handle names, and the canvas's form,
 * with ids for nodes and handles. One direction serves the drawing of existing links, the other
 * the reading of what people draw. The ends of the flow have no node id of their own, so they get
 * fixed canvas ids here and are recognised by their kind on the way back.
 */
import type { LinkSource, LinkTarget } from "#/pages/flow/model/links";
import type { CanvasConnection } from "../canvas-connection";
import {
  fromCanvasHandleId,
  fromCanvasNodeId,
  getCanvasHandleSlotNodeId,
  getCanvasNodeKind,
  toCanvasHandleId,
  toCanvasNodeId,
} from "../canvas-ids";
import type { DesignerStore } from "../designer-store";
import type { Connection } from "./connection";
import { brokenEnd, sourceEnd, targetEnd } from "./edge-end";

const inputEndId = toCanvasNodeId("input", "input_node");
const outputEndId = toCanvasNodeId("output", "output_node");

/** The nodes between which a link is drawn. */
export function edgeEndIds({ source, target }: Connection): Pick<CanvasConnection, "source" | "target"> {
  return {
    source: "node_id" in source ? toCanvasNodeId(source.node_id) : inputEndId,
    target: target.nodeId === undefined ? outputEndId : toCanvasNodeId(target.nodeId),
  };
}

export function toCanvasConnection(connection: Connection): CanvasConnection {
  const { source, target } = connection;
  // Only the target's handle id carries a slot, because a source has none.
  return {
    ...edgeEndIds(connection),
    sourceHandle: toCanvasHandleId("node_id" in source ? source.output_handle : source.input_handle),
    targetHandle: toCanvasHandleId(target.handle, target.slotNodeId),
  };
}

export function readCanvasSource({
  source,
  sourceHandle,
}: Pick<CanvasConnection, "source" | "sourceHandle">): LinkSource {
  const handle = fromCanvasHandleId(sourceHandle);
  // A handle at the flow's input end is an input of the flow; at another node it is an output of
  // that node.
  return getCanvasNodeKind(source) === "input_node"
    ? { input_handle: handle }
    : { node_id: fromCanvasNodeId(source), output_handle: handle };
}

export function readCanvasTarget({
  target,
  targetHandle,
}: Pick<CanvasConnection, "target" | "targetHandle">): LinkTarget {
  return {
    nodeId: getCanvasNodeKind(target) === "output_node" ? undefined : fromCanvasNodeId(target),
    slotNodeId: getCanvasHandleSlotNodeId(targetHandle),
    handle: fromCanvasHandleId(targetHandle),
  };
}

/** The link that people have drawn; nothing when one of its ends can't have any. */
export function fromCanvasConnection(
  { flow }: Pick<DesignerStore, "flow">,
  drawn: CanvasConnection,
): Connection | undefined {
  const [source, target] = [readCanvasSource(drawn), readCanvasTarget(drawn)];
  const ends = [sourceEnd(flow, source), targetEnd(flow, target)];
  // Both ends must be found and not be broken; if one fails, there is no link at all.
  return ends.every((end) => end !== undefined && end !== brokenEnd) ? { source, target } : undefined;
}
