import type { HandleOutputFrom } from "#/pages/flow/model/handle-link";
import type { LinkSource, LinkTarget } from "#/pages/flow/model/links";
import type { FlowLike } from "#/pages/flow/model/package/shared-block";
import type { Connection } from "./connection";

/** Whether a source gives what somebody has set: a value node, or an input that a node adds to its slotflow. Reads cells. */
export function takesConstant(flow: FlowLike, source: LinkSource): boolean {
  if ("node_id" in source) return flow.nodes.get(source.node_id)?.manifest.nodeType === "value";
  return (
    flow.manifestType === "slotflow" &&
    (flow.$$.additionalInputDefs.value?.some(({ handle }) => handle === source.input_handle) ?? false)
  );
}

/** Whether nothing comes through a link: a result counts more than a constant. Reads cells. */
export function isMutedEdge(flow: FlowLike, { source, target }: Connection): boolean {
  const isSkipped = "node_id" in source && flow.nodes.get(source.node_id)?.manifest.$.ignore.value === true;
  if (isSkipped || !takesConstant(flow, source)) return isSkipped;
  const link = linksAt(flow, target)?.find(({ handle }) => handle === target.handle);
  const ownNodes = "node_id" in source ? 1 : 0;
  return (link?.from_node?.length ?? 0) > ownNodes || (link?.from_flow?.length ?? 0) > 1;
}

function linksAt(
  flow: FlowLike,
  { nodeId, slotNodeId }: LinkTarget,
): readonly HandleOutputFrom[] | undefined {
  if (nodeId === undefined) return flow.handleOutputsFrom.value;
  const node = flow.nodes.get(nodeId);
  if (slotNodeId === undefined) return node?.$.handleInputsFrom.value;
  return node?.$.slotProviders.value?.find((slot) => slot.slot_node_id === slotNodeId)?.inputs_from;
}
