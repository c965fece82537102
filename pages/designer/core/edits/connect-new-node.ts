import { asSlotflowProvider } from "#/pages/flow/model/handle-link";
import { connect, type LinkTarget } from "#/pages/flow/model/links";
import { translationKeyOf } from "#/pages/flow/model/translations/translation-tables";
import { acceptsValue, widgetKindOf } from "#/pages/flow/model/widget-kind";
import { completeConnectionWithNode, type HalfConnection } from "../canvas-connection";
import type { DesignerStore } from "../designer-store";
import { readCanvasSource, readCanvasTarget } from "../graph/canvas-edge";
import { brokenEnd, sourceEnd, targetEnd } from "../graph/edge-end";
import type { NodeStore } from "../graph/node-store";
import type { HandleSectionStore } from "../sections/handle-section-store";
import { connectDrawn } from "./connect";

/**
 * Connects a node that was added where people let a wire go: by the handle that they have picked with it, or else, for a
 * value, by a new one. Handles of their own begin like the one at the other end.
 */
export function connectNewNode(
  designer: DesignerStore,
  nodeId: string,
  half: HalfConnection,
  handle?: string,
): void {
  const node = designer.nodes.peek(nodeId);
  const blockType = node?.meta.$.blockMeta.peek()?.blockType;
  if (!node || (handle === undefined && blockType !== "value")) return;
  if (blockType === "value") return connectValue(designer, node, half);
  if (blockType === "scriptlet" || blockType === "slot") defineLikeOtherEnd(designer, node, half, handle!);
  // What a slot takes and gives is defined first, and connected by hand.
  if (blockType !== "slot") connectDrawn(designer, completeConnectionWithNode(half, nodeId, handle!));
}

function defineLikeOtherEnd(
  { flow }: DesignerStore,
  node: NodeStore,
  half: HalfConnection,
  handle: string,
): void {
  const isTarget = "target" in half;
  const end = isTarget ? targetEnd(flow, readCanvasTarget(half)) : sourceEnd(flow, readCanvasSource(half));
  if (!end || end === brokenEnd) return;
  node.findSection<HandleSectionStore>(isTarget ? "outputs" : "inputs")?.assignHandleDef(handle, end.def);
}

/** The value takes over what was set where it leads. */
function connectValue(designer: DesignerStore, node: NodeStore, half: HalfConnection): void {
  if (!("target" in half)) return;
  const { flow } = designer;
  const target = readCanvasTarget(half);
  const end = targetEnd(flow, target);
  if (!end || end === brokenEnd) return;
  const { def } = end;
  const name = node.findSection<HandleSectionStore>("value")?.dropHandle(
    {
      ...def,
      // Where only code can make a value, people write down whatever they like.
      json_schema: acceptsValue(widgetKindOf(def.json_schema)) ? def.json_schema : {},
      executor_name: undefined,
      // A text that can be translated belongs to the input: whoever changed one would change both.
      description: translationKeyOf(def.description) === undefined ? def.description : undefined,
      value: constantAt(designer, target) ?? def.value,
    },
    flow.translations,
  );
  if (name !== undefined) connect(flow.manifest, target, { node_id: node.nodeId, output_handle: name });
}

function constantAt({ flow }: DesignerStore, { nodeId, slotNodeId, handle }: LinkTarget): unknown {
  const $ = flow.nodes.peek(nodeId ?? "")?.$;
  const slot = $?.slotProviders.peek()?.find((own) => own.slot_node_id === slotNodeId);
  const links = slotNodeId === undefined ? $?.handleInputsFrom.peek() : asSlotflowProvider(slot)?.inputs_from;
  return links?.find((link) => link.handle === handle)?.value;
}
