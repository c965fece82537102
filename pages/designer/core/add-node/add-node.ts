/*
 * Turns an item picked from the menu into a node or a comment at a position, and answers the new
 * id. addNode lets create branch by type, then hands what was added to the designer to go on with.
 * Scripts and simple nodes pass through add, which stores their look before the node exists.
 * Blocks are made by the workspace first and get their look afterwards in placeBlock.
 */
import { numberedTitle } from "#/pages/flow/model/node-ids";
import { parseRegistryBlockUri, registryUriPrefix } from "#/pages/flow/workspace/registry-block-uri";
import { createComment } from "../comments/comment-nodes";
import type { DesignerStore } from "../designer-store";
import type { XYPosition } from "../geometry";
import type { NodeUIData } from "../layout/node-ui-data";
import { foldedAtFirst, type HandleEntries } from "../sections/handle-entries";
import { newScriptText, type ScriptKindName, scriptKinds } from "./new-script";
import type { QuickPickItem } from "./quick-pick-item";

const usualWidth = 415;
const scriptWidth = 450;

/** What a node without a block of its own begins with. */
const newNodes = {
  value: { base: "+value", title: "Value", data: { values: [] }, contentWidth: usualWidth },
  slot: { base: "+slot", title: "Slot", data: { slot: {} }, contentWidth: usualWidth },
  condition: { base: "+condition", title: "Condition", data: { conditions: {} }, contentWidth: undefined },
} as const;

type Picked = Pick<QuickPickItem, "type" | "data">;

/** Adds what people have picked from the menu, at a place, and answers its id. Fails when a block can't be had. */
export async function addNode(
  designer: DesignerStore,
  item: Picked,
  position: XYPosition,
): Promise<string | undefined> {
  // Undefined means that nothing was added: the flow can't be edited, the item is a heading, or a
  // slot was picked outside a subflow.
  if (!designer.editable) return undefined;
  const id = await create(designer, item, position);
  // The id may belong to a node or to a comment, so both stores are asked.
  const added = id === undefined ? undefined : (designer.nodes.peek(id) ?? designer.comments.peek(id));
  if (added) designer.goOnWith([added]);
  return id;
}

async function create(
  designer: DesignerStore,
  { type, data = "" }: Picked,
  position: XYPosition,
): Promise<string | undefined> {
  switch (type) {
    case "divider":
      return undefined;
    case "comment":
      return createComment(designer, position).nodeId;
    case "block":
      return addBlock(designer, data, position);
    case "scriptlet":
      return addScript(designer, data as ScriptKindName, position);
    case "slot":
    case "value":
    case "condition": {
      // Checked here as well, whatever the menu has offered.
      if (type === "slot" && designer.flow.manifestType !== "subflow") return undefined;
      const { base, title, data: own, contentWidth } = newNodes[type];
      return add(designer, base, title, own, { contentWidth, rfNode: { position } });
    }
  }
}

function addScript(designer: DesignerStore, name: ScriptKindName, position: XYPosition): string {
  const { title, icon, extension, executorName } = scriptKinds[name];
  // Written before the node is made, because the task names the resulting entry in its executor
  // options.
  const entry = designer.services.project.editor
    .newScripts(designer.flow)
    .write(extension, newScriptText(name));
  const task = {
    ui: { default_width: scriptWidth },
    inputs_def: [],
    outputs_def: [],
    executor: { name: executorName, options: { entry } },
  };
  return add(
    designer,
    `+${name}`,
    title,
    { icon, task },
    { contentWidth: scriptWidth, rfNode: { position } },
  );
}

function add(
  { flow, layout }: DesignerStore,
  base: string,
  title: string,
  data: Readonly<Record<string, unknown>>,
  look: NodeUIData,
): string {
  // One number serves both the id and the title, so the two stay in step.
  const { id, number } = flow.nodeIds.next(base);
  // Has to come before upsertNodes, so that position and width are already known when the node
  // appears.
  layout.remember("nodes", id, look);
  flow.upsertNodes([{ node_id: id, title: numberedTitle(title, number), ...data }]);
  return id;
}

async function addBlock(designer: DesignerStore, path: string, position: XYPosition): Promise<string> {
  const { flow, services } = designer;
  const { workspace } = services.project;
  // With this prefix the path names a package and a block to be looked up in the registry; any
  // other path is that of a manifest in the workspace.
  if (path.startsWith(registryUriPrefix)) {
    const place = parseRegistryBlockUri(path);
    if (!place) throw new Error(`Invalid virtual block path: ${path}`);
    const block = await services.findRegistryBlock(place.packageId, place.blockName);
    // The node is added only after the block has been found, so a failed lookup adds none.
    if (!block) throw new Error(`Block info not found in registry: ${path}`);
    const { inputHandleDefs, outputHandleDefs } = block;
    const id = workspace.addRegistryBlockNode(flow, block);
    return placeBlock(designer, id, { rfNode: { position } }, [inputHandleDefs, outputHandleDefs]);
  }
  const block = workspace.findManifest(path);
  // A manifest without a blockType isn't a block and is refused like a missing one.
  if (!block || !("blockType" in block)) throw new Error(`Block meta not found: ${path}`);
  const { inputs_def, outputs_def, ui } = block.manifest.$;
  // A block that sets no default width leaves contentWidth undefined.
  const look = { contentWidth: ui.peek()?.default_width, rfNode: { position } };
  const id = workspace.addBlockNode(flow, block);
  return placeBlock(designer, id, look, [inputs_def.peek(), outputs_def.peek()]);
}

/** Its groups begin folded as the author of the block has left them. */
function placeBlock(
  { nodes }: DesignerStore,
  id: string,
  look: NodeUIData,
  [inputs, outputs]: readonly (HandleEntries | undefined)[],
): string {
  // The node must already be in the store: without it the look is dropped, and the id is still
  // answered.
  nodes.peek(id)?.ui.setUIData({
    ...look,
    sections: {
      inputs: { groupCollapsed: foldedAtFirst(inputs) },
      outputs: { groupCollapsed: foldedAtFirst(outputs) },
    },
  });
  return id;
}
