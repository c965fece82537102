import { cell, type Writable } from "#/base/cell";
import { oncePerObject } from "#/base/once-per-object";
import type { FlowLike } from "#/pages/flow/model/package/shared-block";
import type { DesignerServices } from "./designer-services";

/** The nodes of a flow that somebody wants to see. Its canvas shows them, and forgets the wish. */
export const wantedNodesOf = oncePerObject<FlowLike, Writable<readonly string[] | undefined>>(() =>
  cell<readonly string[] | undefined>(undefined),
);

/** Opens a flow at some of its nodes. */
export async function openAtNodes(
  { ide }: Pick<DesignerServices, "ide">,
  flow: FlowLike,
  nodeIds: readonly string[],
): Promise<void> {
  await ide.openResource(flow.manifestPath);
  wantedNodesOf(flow).set(nodeIds);
}
