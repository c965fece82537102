/*
 * Builds the sections in which a block is shown by itself: its inputs with their widgets, its
 * outputs and, unless it is a slot, its slots. The handle sections get the definition cells of the
 * block's manifest, and all sections made here get one common set of options, so they share a
 * role, the translations and one RowRoom. When a handle is renamed or deleted there, the callbacks
 * for its side pass the change on to the links in the package.
 */
import { cell, derive } from "#/base/cell";
import { emptyFrozenArray } from "#/base/empty-frozen-array";
import type { FlowEnd } from "#/pages/designer/core/designer-services";
import type { CanvasNodeStore, SectionSet } from "#/pages/designer/core/graph/canvas-node-store";
import type { FoldedSides } from "#/pages/designer/core/sections/handle-entries";
import { HandleSectionStore } from "#/pages/designer/core/sections/handle-section-store";
import { SlotsSectionStore } from "#/pages/designer/core/sections/slots-section-store";
import type { HandleSurroundings } from "#/pages/flow/handles/handle-source";
import { RowRoom } from "#/pages/flow/handles/row-room";
import { removeHandleLinks, renameHandleLinks } from "#/pages/flow/model/package/handle-rename";
import type { BlockMeta } from "#/pages/flow/model/package/node-meta";
import type { PackageMeta } from "#/pages/flow/model/package/package-meta";
import type { SharedBlockMeta } from "#/pages/flow/model/package/shared-block";
import { Sections } from "./sections";
import { slotDefinitions$ } from "./slot-definitions";

interface BlockSectionsOptions {
  readonly node: CanvasNodeStore;
  /** One that nodes share, or a slot in it. */
  readonly block: SharedBlockMeta | Extract<BlockMeta, { readonly blockType: "slot" }>;
  readonly packageMeta: PackageMeta;
  readonly surroundings: HandleSurroundings;
  readonly folded?: FoldedSides;
}

/** The sections of a block by itself, as its author defines what all its nodes take and give. */
export function createBlockSections(options: BlockSectionsOptions): SectionSet {
  const { node, block, packageMeta, surroundings, folded } = options;
  const sections = new Sections();
  const { manifest } = block;
  // Undefined for subflows and slots, so the spreads below that test it add neither an executor
  // name nor additional handles for them.
  const task = block.blockType === "task" ? block.manifest : undefined;
  // The role depends on the package alone: author where it can be written, otherwise guest.
  // connected$ holds an empty list that nothing here fills.
  const common = {
    role: packageMeta.writable ? "author" : "guest",
    showSettings$: node.showSettings$,
    translations: packageMeta.translations,
    surroundings: { ...surroundings, rowRoom: new RowRoom() },
    uiState: undefined,
    connected$: cell<readonly string[]>(emptyFrozenArray),
    ...(task && { executorName$: derive(() => task.$.executor.value?.name) }),
  } as const;
  // Nodes only begin with the additional handles of their block, and have them for themselves from then on.
  const followLinks = (side: FlowEnd) => ({
    onDidRename(name: string, newName: string, isAdditional: boolean) {
      if (!isAdditional) renameHandleLinks(packageMeta, block, side, name, newName);
    },
    onDidDelete(name: string, isAdditional: boolean) {
      if (!isAdditional) removeHandleLinks(packageMeta, block, side, name);
    },
  });

  const inputs = sections.add(
    new HandleSectionStore("inputs", {
      ...common,
      defs$: manifest.$$.inputs_def,
      ...(task && {
        additional: { defs$: task.$$.additional_inputs_def, setting$: task.$.additional_inputs },
      }),
      foldedGroups$: folded?.input,
      ...followLinks("input"),
    }),
  );
  sections.addWidgets(inputs, packageMeta, undefined);
  // A subflow also hands over outputs_from, as its outputs are fed from nodes inside it; a task
  // has additional outputs instead, and a slot has neither.
  sections.add(
    new HandleSectionStore("outputs", {
      ...common,
      defs$: manifest.$$.outputs_def,
      ...(block.blockType === "subflow" && { inputsFrom$: block.manifest.$$.outputs_from }),
      ...(task && {
        additional: { defs$: task.$$.additional_outputs_def, setting$: task.$.additional_outputs },
      }),
      foldedGroups$: folded?.output,
      ...followLinks("output"),
    }),
  );
  // A slot is done with inputs, widgets and outputs. Returning here also narrows the type of the
  // block to the shared ones, which the calls below rely on.
  if (block.blockType === "slot") return sections;
  // Without addSlot there is no way to add one from here, so it is passed for a task block in a
  // writable package and left out in the other cases.
  sections.add(
    new SlotsSectionStore({
      ...common,
      definitions$: slotDefinitions$(block),
      providers$: cell(undefined),
      live$: cell(undefined),
      ...(block.blockType === "task" && packageMeta.writable && { addSlot: () => block.addSlot() }),
    }),
  );
  return sections;
}
