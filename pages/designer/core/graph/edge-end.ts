import type { InputHandleDef, OutputHandleDef } from "#/pages/flow/model/handle-definition";
import { findHandle } from "#/pages/flow/model/handle-defs";
import { asSlotflowProvider } from "#/pages/flow/model/handle-link";
import type { LinkSource, LinkTarget } from "#/pages/flow/model/links";
import type { NodeMeta } from "#/pages/flow/model/package/node-meta";
import type { FlowLike } from "#/pages/flow/model/package/shared-block";
import { type EdgeKind, edgeKindOfSchema } from "../edge-kind";

/** What the handle at one end of a link takes or gives. */
export interface EdgeEnd {
  readonly def: InputHandleDef;
  /** Of the block that declares the handle. */
  readonly packageId: string;
  /** What runs that block. */
  readonly executorName?: string;
}

/** The block at this end isn't there, so nobody can tell. */
export const brokenEnd = "broken";

type AnyEnd = EdgeEnd | typeof brokenEnd | undefined;

/** Reads cells. Nothing when there is no such handle. */
export function sourceEnd(flow: FlowLike, source: LinkSource): AnyEnd {
  if ("input_handle" in source) return flowEnd(flow, flow.$.inputHandleDefs.value, source.input_handle);
  const node = flow.nodes.get(source.node_id);
  return nodeEnd(flow, node, node?.$.allOutputHandleDefs.value, source.output_handle);
}

/** Reads cells. Nothing when there is no such handle. */
export function targetEnd(flow: FlowLike, { nodeId, slotNodeId, handle }: LinkTarget): AnyEnd {
  if (nodeId === undefined) return flowEnd(flow, flow.$.outputHandleDefs.value, handle);
  const node = flow.nodes.get(nodeId);
  if (slotNodeId === undefined) return nodeEnd(flow, node, node?.$.allInputHandleDefs.value, handle);
  const slot = node?.$.slotProviders.value?.find(({ slot_node_id }) => slot_node_id === slotNodeId);
  return flowEnd(flow, asSlotflowProvider(slot)?.inputs_def, handle);
}

export function edgeKindOfEnd(end: AnyEnd): EdgeKind {
  if (end === brokenEnd) return "error";
  return edgeKindOfSchema(end?.def.json_schema, end?.executorName);
}

function flowEnd(flow: FlowLike, defs: readonly OutputHandleDef[] | undefined, handle: string): AnyEnd {
  const def = findHandle(defs, handle);
  return def && { def, packageId: flow.packageMeta.packageId, executorName: def.executor_name };
}

function nodeEnd(
  flow: FlowLike,
  node: NodeMeta | undefined,
  defs: readonly OutputHandleDef[] | undefined,
  handle: string,
): AnyEnd {
  const block = node?.$.blockMeta.value;
  if (!node || !block) return node && brokenEnd;
  const def = findHandle(defs, handle);
  const runsScript = block.blockType === "task" || block.blockType === "scriptlet";
  const executorName = runsScript ? block.manifest.$.executor.value?.name : def?.executor_name;
  const { packageId } = "packageMeta" in block ? block.packageMeta : flow.packageMeta;
  return def && { def, packageId, executorName };
}
