// On the canvas nodes and handles go by ids that also tell what they are.

const nodePrefixes = {
  input_node: "i:",
  output_node: "o:",
  comment_node: "c:",
  manifest_node: "m:",
} as const;

/** The first two stand for the ends of a subflow or slotflow; a manifest node is every node of the manifest. */
export type CanvasNodeKind = keyof typeof nodePrefixes;

export function toCanvasNodeId(nodeId: string, kind: CanvasNodeKind = "manifest_node"): string {
  return nodePrefixes[kind] + nodeId;
}

export function getCanvasNodeKind(id: string): CanvasNodeKind | undefined {
  const kinds = Object.keys(nodePrefixes) as CanvasNodeKind[];
  return kinds.find((kind) => id.startsWith(nodePrefixes[kind]));
}

export function fromCanvasNodeId(id: string): string {
  return getCanvasNodeKind(id) ? id.slice(2) : id;
}

/** An input of a slot also names its slot node. */
export function toCanvasHandleId(handle: string, slotNodeId?: string): string {
  return slotNodeId === undefined ? `h:${handle}` : `s:${slotNodeId}:${handle}`;
}

/** The handle may hold colons itself; the slot node's id ends at the first. */
const slotHandleId = /^s:([^:]*):(.*)$/s;

export function getCanvasHandleSlotNodeId(id: string): string | undefined {
  return slotHandleId.exec(id)?.[1];
}

export function fromCanvasHandleId(id: string): string {
  return id.startsWith("h:") ? id.slice(2) : (slotHandleId.exec(id)?.[2] ?? id);
}
