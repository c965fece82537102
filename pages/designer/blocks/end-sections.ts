/*
 * Builds the section for one end of a subflow or slotflow as seen from inside: what it takes at
 * the input, what it gives at the output. A subflow defines these handles itself, so its section
 * gets the cells of the manifest. A slotflow gets them from the slot that it fills, so they are
 * shown through cells that ignore writing, and only its additional inputs have a cell of their
 * own.
 */
import { cell, derive, deriveWritable, type Writable } from "#/base/cell";
import { noop } from "#/base/noop";
import type { FlowEnd } from "#/pages/designer/core/designer-services";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import type { CanvasNodeStore, SectionSet } from "#/pages/designer/core/graph/canvas-node-store";
import type { FoldedGroups } from "#/pages/designer/core/sections/handle-entries";
import { connectedHandles, type Entries$ } from "#/pages/designer/core/sections/handle-section-source";
import { HandleSectionStore } from "#/pages/designer/core/sections/handle-section-store";
import { RowRoom } from "#/pages/flow/handles/row-room";
import { removeHandleLinks, renameHandleLinks } from "#/pages/flow/model/package/handle-rename";
import { Sections } from "./sections";

/** The section of what a subflow or slotflow takes, or of what it gives. */
export function createEndSections(
  designer: DesignerStore,
  node: CanvasNodeStore,
  end: FlowEnd,
  foldedGroups$: Writable<FoldedGroups>,
): SectionSet {
  const sections = new Sections();
  const { flow, services } = designer;
  // A plain flow has no such ends, so the set stays empty.
  if (flow.manifestType === "flow") return sections;
  const type = end === "input" ? "subflowInput" : "subflowOutput";
  const isSlotflow = flow.manifestType === "slotflow";
  const common = {
    // What a slotflow takes and gives is up to the slot that it fills.
    role: !designer.editable ? "guest" : isSlotflow ? "user" : "author",
    showSettings$: node.showSettings$,
    translations: flow.translations,
    surroundings: { ...services.handles, rowRoom: new RowRoom() },
    uiState: node.ui.sectionState(type),
    foldedGroups$,
    // Links are kept by handle name, so those at this end must follow a rename or go with a
    // deleted handle.
    onDidRename: (name: string, newName: string) =>
      renameHandleLinks(flow.packageMeta, flow, end, name, newName),
    onDidDelete: (name: string) => removeHandleLinks(flow.packageMeta, flow, end, name),
  } as const;

  // The output has a single section and no widgets. Its connected names are derived from the
  // sources of the flow's outputs.
  if (end === "output") {
    sections.add(
      new HandleSectionStore(type, {
        ...common,
        defs$: isSlotflow ? readOnly(() => flow.$.outputHandleDefs.value) : flow.manifest.$$.outputs_def,
        inputsFrom$: flow.manifest.$$.outputs_from,
        connected$: derive(() => connectedHandles(flow.handleOutputsFrom.value)),
      }),
    );
    return sections;
  }
  // For a slotflow, the additional inputs are switched on by a constant true, as there is no
  // setting in a manifest to read here.
  const inputs = sections.add(
    new HandleSectionStore(type, {
      ...common,
      ...(isSlotflow
        ? {
            defs$: readOnly(() => flow.$.groupedInputHandleDefs.value),
            additional: { defs$: flow.$$.additionalInputDefs, setting$: cell(true) },
            inputsFrom$: flow.$$.additionalInputsFrom,
            fed$: derive(() => connectedHandles(flow.$.handleInputsFrom.value)),
          }
        : { defs$: flow.manifest.$$.inputs_def }),
      connected$: flow.connectedInputHandles,
    }),
  );
  // The widgets keep their state under inputHandle, apart from that of the section above, so the
  // two don't overwrite each other.
  sections.addWidgets(inputs, flow.packageMeta, node.ui.sectionState("inputHandle"));
  return sections;
}

/**
 * The noop makes setting such a cell do nothing, while reading still follows the flow.
 */
function readOnly(read: () => ReturnType<Entries$["peek"]>): Entries$ {
  return deriveWritable(read, noop);
}
