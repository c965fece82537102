import type { HandleOutputFrom } from "#/pages/flow/model/handle-link";
import type { LinkPlace } from "#/pages/flow/model/links";
import type { NodeMeta } from "#/pages/flow/model/package/node-meta";
import type { FlowLike } from "#/pages/flow/model/package/shared-block";
import type { Connection } from "./connection";

/** The links that end at a node, those to its slots too. Reads cells. */
export function connectionsOfNode({ nodeId, $ }: NodeMeta): readonly Connection[] {
  return [
    ...connectionsAt({ nodeId }, $.handleInputsFrom.value),
    ...($.slotProviders.value ?? []).flatMap((slot) =>
      connectionsAt({ nodeId, slotNodeId: slot.slot_node_id }, slot.inputs_from),
    ),
  ];
}

/** The links that end at the outputs of the flow itself. Reads cells. */
export function connectionsOfOutputs(flow: FlowLike): readonly Connection[] {
  return connectionsAt({}, flow.handleOutputsFrom.value);
}

function connectionsAt(
  place: LinkPlace,
  links: readonly HandleOutputFrom[] | undefined,
): readonly Connection[] {
  return (links ?? []).flatMap((link) =>
    [...(link.from_node ?? []), ...(link.from_flow ?? [])].map((source) => ({
      source,
      target: { ...place, handle: link.handle },
    })),
  );
}
