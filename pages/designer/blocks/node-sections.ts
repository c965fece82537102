/*
 * Builds the sections shown on a node from the block it runs, and wires them to the manifests they
 * edit. Definitions come from the block, or from the node where it adds handles of its own, while
 * values come from the node's inputs_from. Sections report renames and deletions through
 * callbacks, which carry them on to links elsewhere in the package. Value and condition nodes
 * return early with their short lists; the others go on to outputs, slots, script, previews and
 * custom rendering. Sections are added in the order in which they stand.
 */
import { derive } from "#/base/cell";
import { posixPath } from "#/base/posix-path";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import type { SectionSet } from "#/pages/designer/core/graph/canvas-node-store";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { ConditionSectionStore } from "#/pages/designer/core/sections/condition-section-store";
import { ContentSectionStore } from "#/pages/designer/core/sections/content-section-store";
import { connectedHandles } from "#/pages/designer/core/sections/handle-section-source";
import { HandleSectionStore } from "#/pages/designer/core/sections/handle-section-store";
import { SlotsSectionStore } from "#/pages/designer/core/sections/slots-section-store";
import { RowRoom } from "#/pages/flow/handles/row-room";
import type { HandleRole } from "#/pages/flow/model/handle-list";
import { slotflowNameOf } from "#/pages/flow/model/identifiers";
import { renameSources } from "#/pages/flow/model/links";
import { removeHandleLinks, renameHandleLinks } from "#/pages/flow/model/package/handle-rename";
import type { BlockMeta } from "#/pages/flow/model/package/node-meta";
import type { FlowLike } from "#/pages/flow/model/package/shared-block";
import { Sections } from "./sections";
import { slotDefinitions$ } from "./slot-definitions";

/** The sections of a node, in the order that its kind of block asks for. */
export function createNodeSections(designer: DesignerStore, node: NodeStore, block: BlockMeta): SectionSet {
  const sections = new Sections();
  const { flow, services } = designer;
  const { meta, ui, showSettings$ } = node;
  const { manifest } = meta;
  // A shared block has its own manifest, translations and directory; the other kinds are written
  // inside the flow, so the flow stands in as owner.
  const isShared = block.blockType === "task" || block.blockType === "subflow";
  const owner = isShared ? block : flow;
  // Being read-only outranks the kind of block: in a designer that can't be edited, even the
  // author of a scriptlet is a guest.
  const role: HandleRole = !designer.editable ? "guest" : isShared ? "user" : "author";
  // One RowRoom for the whole node, handed to its sections through common, so they work with the
  // same one.
  const surroundings = { ...services.handles, rowRoom: new RowRoom() };
  const common = (type: string) => ({
    role,
    showSettings$,
    translations: owner.translations,
    surroundings,
    uiState: ui.sectionState(type),
  });
  // An input of the block is linked to from any node that uses the block, so its rename goes
  // through the package. For an added input the entries are in this node's inputs_from, which the
  // section holds itself.
  const followInputs = {
    onDidRename(name: string, newName: string, isAdditional: boolean) {
      // Other nodes of the same block may have added an input of the same name.
      if (!isAdditional) renameHandleLinks(flow.packageMeta, block, "input", name, newName);
    },
    onDidDelete: (name: string) => removeHandleLinks(flow.packageMeta, block, "input", name),
  };
  // Links to an output are written in the nodes that it leads to, so even an added output needs
  // its links followed, but just those that start at this node.
  const followOutputs = {
    onDidRename(name: string, newName: string, isAdditional = false) {
      if (isAdditional) followAddedOutput(flow, meta.nodeId, name, newName);
      else renameHandleLinks(flow.packageMeta, block, "output", name, newName);
    },
    onDidDelete(name: string, isAdditional = false) {
      if (isAdditional) followAddedOutput(flow, meta.nodeId, name, undefined);
      else removeHandleLinks(flow.packageMeta, block, "output", name);
    },
  };

  if (block.blockType === "value") {
    sections.add(
      new HandleSectionStore("value", {
        ...common("value"),
        defs$: block.manifest.$$.values,
        connected$: meta.$.connectedOutputHandles,
        ...followOutputs,
      }),
    );
    return sections;
  }

  // Undefined for anything but a task, and then the spreads below add no "additional" key: other
  // blocks can't be given more handles by a node.
  const task = block.blockType === "task" ? block.manifest : undefined;
  const executorName$ =
    block.blockType === "task" || block.blockType === "scriptlet"
      ? derive(() => block.manifest.$.executor.value?.name)
      : undefined;
  // The inputs of a condition are defined in the node's manifest; for other blocks they are in the
  // block's.
  const inputs = sections.add(
    new HandleSectionStore("inputs", {
      ...common("inputs"),
      defs$: block.blockType === "condition" ? manifest.$$.inputs_def : block.manifest.$$.inputs_def,
      ...(task && {
        additional: { defs$: meta.$$.additionalInputDefs, setting$: task.$.additional_inputs },
      }),
      inputsFrom$: manifest.$$.inputs_from,
      connected$: derive(() => connectedHandles(meta.$.handleInputsFrom.value)),
      executorName$,
      ...followInputs,
    }),
  );
  // Comes after the inputs because it takes their section, and before the outputs because that is
  // where widgets stand.
  sections.addWidgets(inputs, owner.packageMeta, ui.sectionState("inputHandle"));

  // A condition has no list of outputs: its cases and its default are the handles that links start
  // from, so they get the same callbacks as outputs.
  if (block.blockType === "condition") {
    sections.add(
      new ConditionSectionStore({
        ...common("conditions"),
        cases$: block.manifest.$$.cases,
        default$: block.manifest.$$.default,
        inputs$: block.$.inputHandleDefs,
        connected$: meta.$.connectedOutputHandles,
        ...followOutputs,
      }),
    );
    return sections;
  }

  sections.add(
    new HandleSectionStore("outputs", {
      ...common("outputs"),
      defs$: block.manifest.$$.outputs_def,
      ...(task && {
        additional: { defs$: meta.$$.additionalOutputDefs, setting$: task.$.additional_outputs },
      }),
      connected$: meta.$.connectedOutputHandles,
      executorName$,
      ...followOutputs,
    }),
  );
  // The check of nodeType goes with isShared so that the type of manifest is one that has slots.
  // The flow's translations replace the block's from common, and must come after the spread to do
  // so.
  if (isShared && (manifest.nodeType === "task" || manifest.nodeType === "subflow")) {
    sections.add(
      new SlotsSectionStore({
        ...common("subflowSlots"),
        translations: flow.translations,
        definitions$: slotDefinitions$(block),
        providers$: manifest.$$.slots,
        live$: meta.$.slotProviders,
        // A slot's inputs are those of the slotflow that fills it, so a rename goes to the
        // slotflow and from there to the nodes that use it. If no slotflow has that name, there is
        // nothing to follow.
        onDidRename(reference, name, newName) {
          const slotflow = flow.packageMeta.slotflows.byName.peek(slotflowNameOf(reference));
          if (slotflow) renameHandleLinks(flow.packageMeta, slotflow, "input", name, newName);
        },
      }),
    );
  }
  if (block.blockType === "scriptlet") {
    sections.addContent("scriptlet", meta.$.scriptletEntry, ui.sectionState("scriptlet"));
  }
  // A later preview of the same key stands in the same section.
  sections.addEach(
    () => node.run.previews.keys(),
    (key) => {
      // Looks the preview up by key on each change instead of holding on to the first one.
      const preview$ = derive(() => node.run.previews.get(key));
      return new ContentSectionStore("preview", { preview$ }, ui.sectionState("preview"), { id: key });
    },
  );
  if (block.blockType === "task" || block.blockType === "scriptlet") {
    const { render } = block.manifest.$;
    // Relative to the manifest of the owner: for a task its own directory, for a scriptlet that of
    // the flow. Without a render setting the path is empty and nothing is joined.
    const path$ = derive(() => render.value && posixPath.join(owner.manifestDir, render.value));
    sections.addContent("customRender", path$, ui.sectionState("customRender"));
  }
  return sections;
}

/** Lets links follow an output that one node has added, or go with it: others of its block may have added the same name. */
function followAddedOutput(
  { manifest }: FlowLike,
  nodeId: string,
  name: string,
  newName: string | undefined,
): void {
  // Both node and handle must match: with t and t2 each having added "extra", a rename in t leaves
  // links from t2 alone. Sources that come from the flow have no node_id and are passed over.
  // Without a new name the matching sources are removed.
  renameSources(
    manifest,
    (source) => "node_id" in source && source.node_id === nodeId && source.output_handle === name,
    newName,
  );
}
