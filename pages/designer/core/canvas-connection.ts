import { toCanvasHandleId, toCanvasNodeId } from "./canvas-ids";

interface SourceEnd {
  readonly source: string;
  readonly sourceHandle: string;
}

interface TargetEnd {
  readonly target: string;
  readonly targetHandle: string;
}

/** A connection as the canvas draws it, by the ids that nodes and handles have there. */
export type CanvasConnection = SourceEnd & TargetEnd;

/** One that people have begun to draw, at an output or at an input. */
export type HalfConnection = SourceEnd | TargetEnd;

/** Gives a connection its missing end: a handle of a node. */
export function completeConnectionWithNode(
  half: HalfConnection,
  nodeId: string,
  handle: string,
): CanvasConnection {
  const node = toCanvasNodeId(nodeId);
  const handleId = toCanvasHandleId(handle);
  return "target" in half
    ? { ...half, source: node, sourceHandle: handleId }
    : { ...half, target: node, targetHandle: handleId };
}
