import { cell, type Writable } from "#/base/cell";
import type { FlowLike } from "#/pages/flow/model/package/shared-block";
import type { DesignerServices } from "./designer-services";

const wanted = new WeakMap<FlowLike, Writable<readonly string[] | undefined>>();

/** The nodes of a flow that somebody wants to see. Its canvas shows them, and forgets the wish. */
export function wantedNodesOf(flow: FlowLike): Writable<readonly string[] | undefined> {
  let ids$ = wanted.get(flow);
  if (!ids$) wanted.set(flow, (ids$ = cell<readonly string[] | undefined>(undefined)));
  return ids$;
}

/** Opens a flow at some of its nodes. */
export async function openAtNodes(
  { ide }: Pick<DesignerServices, "ide">,
  flow: FlowLike,
  nodeIds: readonly string[],
): Promise<void> {
  await ide.openResource(flow.manifestPath);
  wantedNodesOf(flow).set(nodeIds);
}
