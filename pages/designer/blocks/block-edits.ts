import type { DesignerServices } from "#/pages/designer/core/designer-services";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { copyDesignerView } from "#/pages/designer/core/designer-view";
import { slotflowNameOf } from "#/pages/flow/model/identifiers";
import type { FlowMeta } from "#/pages/flow/model/package/flow-meta";
import type { SharedBlockMeta } from "#/pages/flow/model/package/shared-block";

type Services = Pick<DesignerServices, "project" | "ide">;
type Nameable = FlowMeta | SharedBlockMeta;

const viewOf = ({ manifestType: type, wsId }: Nameable) => ({ type, wsId });

/** Gives a flow or block another name, under which it stays open and looks as before. */
export async function renameManifest<Meta extends Nameable>(
  { project, ide }: Services,
  meta: Meta,
  name: string,
): Promise<Meta> {
  const { manifestPath } = meta;
  const renamed = await project.editor.rename(meta, name);
  if (renamed === meta) return meta;
  copyDesignerView(project.storage, viewOf(meta), viewOf(renamed));
  await ide.replaceWorkspaceEditorUri(manifestPath, renamed.manifestPath);
  return renamed;
}

/** Makes a copy, and shows it. */
export async function duplicateManifest(
  { project, ide }: Services,
  meta: Nameable,
  name: string,
): Promise<void> {
  const copy = await project.editor.duplicate(meta, name);
  copyDesignerView(project.storage, viewOf(meta), viewOf(copy as Nameable));
  await ide.openResource(copy.manifestPath);
}

/** Opens the slotflow in a slot of a node; a slot without one gets a new one first. */
export async function openSlotflow(
  { flow, services }: DesignerStore,
  nodeId: string,
  slotNodeId: string,
): Promise<void> {
  const { project, ide } = services;
  const manifest = flow.nodes.peek(nodeId)?.manifest;
  if (manifest?.nodeType !== "task" && manifest?.nodeType !== "subflow") return;
  const { slots } = manifest.$$;
  const isMeant = ({ slot_node_id }: { readonly slot_node_id: string }) => slot_node_id === slotNodeId;
  const provider = slots.peek()?.find(isMeant);
  const known = provider && flow.packageMeta.slotflows.byName.peek(slotflowNameOf(provider.slotflow));
  const slotflow = known ?? (await project.editor.createSlotflow());
  if (!known) {
    // Its other settings may have changed meanwhile.
    const present = slots.peek() ?? [];
    const filled = { ...present.find(isMeant), slot_node_id: slotNodeId, slotflow: slotflow.slotflowRefName };
    slots.set([...present.filter((slot) => !isMeant(slot)), filled]);
  }
  await ide.openResource(slotflow.manifestPath);
}
