/*
 * Goes from a slotflow to its use, from there to the node, and on to the flow that holds this
 * node, which the button opens at it. Where one of these is missing, nothing is drawn.
 */
import { openAtNodes } from "#/pages/designer/core/wanted-nodes";
import type { NodeMeta } from "#/pages/flow/model/package/node-meta";
import type { SlotflowMeta } from "#/pages/flow/model/package/slotflow-meta";
import { Button } from "#/pages/kit/button";
import { useAction } from "#/pages/kit/use-action";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";

/** Leads from a slotflow to the node whose slot it fills, while there is one. */
export function SlotflowBack({ slotflow }: { readonly slotflow: SlotflowMeta }) {
  const use = useValue(slotflow.$.use);
  return use && <BackButton slotflow={slotflow} node={use.node} />;
}

function BackButton({ slotflow, node }: { readonly slotflow: SlotflowMeta; readonly node: NodeMeta }) {
  const { services } = useDesigner();
  const { run } = useAction();
  const title = useValue(node.$.title);
  // Compares the node itself, since an id is no proof: two flows of a package may each have a node
  // with the same id. The second check matters when the node has left its flow.
  const flow = [...slotflow.packageMeta.flowLikes()].find((each) => each.nodes.peek(node.nodeId) === node);
  if (!flow) return null;
  return (
    <Button icon="i-codicon:reply" onClick={() => void run(() => openAtNodes(services, flow, [node.nodeId]))}>
      {"title" in flow.$ ? flow.$.title.peek() || flow.manifestName : flow.manifestName}{" "}
      <i className="i-codicon:chevron-right" aria-hidden /> {title || node.nodeId}
    </Button>
  );
}
