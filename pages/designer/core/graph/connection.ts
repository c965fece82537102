import type { LinkSource, LinkTarget } from "#/pages/flow/model/links";

/** A link between two handles of a flow. */
export interface Connection {
  readonly source: LinkSource;
  readonly target: LinkTarget;
}

/** Links with the same ends have the same id. */
export function connectionToEdgeId({ source, target }: Connection): string {
  return `${sourceText(source)} → ${targetText(target)}`;
}

function sourceText(source: LinkSource): string {
  return "node_id" in source
    ? `node(${source.node_id}:${source.output_handle})`
    : `flow(${source.input_handle})`;
}

function targetText({ nodeId, slotNodeId, handle }: LinkTarget): string {
  if (nodeId === undefined) return `flow(${handle})`;
  return slotNodeId === undefined ? `node(${nodeId}:${handle})` : `slot(${nodeId}:${slotNodeId}:${handle})`;
}
