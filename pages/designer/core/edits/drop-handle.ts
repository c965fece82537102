/*
 * Carries a handle from one node or flow end into a section of another, then links the two. The
 * dragged handle is looked up in the list it came from, handed to the list it is dropped on, and
 * the name that comes back is used for the link. Nothing is written to the manifest's links unless
 * the drop has given a name.
 */
import { connect } from "#/pages/flow/model/links";
import type { FlowEnd } from "../designer-services";
import type { DesignerStore } from "../designer-store";
import type { CanvasNodeStore } from "../graph/canvas-node-store";
import type { Connection } from "../graph/connection";
import {
  leftSideSectionTypes,
  receivingSectionTypes,
  rightSideSectionTypes,
  type SectionType,
} from "../section-type";
import type { DropPlace, HandleCarrier } from "../sections/handle-carrier";
import type { SectionStore } from "../sections/section-store";
import { SlotsSectionStore } from "../sections/slots-section-store";

/** A node, or an end of the flow itself, by its place on the canvas. */
export type NodePlace = { readonly nodeId: string } | { readonly end: FlowEnd };

/** A handle whose row people drag. */
export interface DraggedHandle {
  readonly place: NodePlace;
  readonly side: "left" | "right";
  readonly slotNodeId?: string;
  readonly handle: string;
}

/** Where they let it go. */
export interface HandleTarget extends DropPlace {
  readonly place: NodePlace;
  readonly section: SectionType;
  readonly slotNodeId?: string;
}

/** Defines the handle of one node in another one too, and connects the two. Answers false where that can't be. */
export function dropHandle(designer: DesignerStore, from: DraggedHandle, to: HandleTarget): boolean {
  const [source, target] = [nodeAt(designer, from.place), nodeAt(designer, to.place)];
  if (!designer.editable || !source || !target || source === target) return false;
  const sides = from.side === "left" ? leftSideSectionTypes : rightSideSectionTypes;
  // A slot's handles are kept apart from those of the node around it, so they are looked up by the
  // slot's id and not by the side of the node.
  const sourceList = from.slotNodeId
    ? listOf(source.findSection("subflowSlots"), from.slotNodeId)
    : listOf(source.findSection(...sides));
  const targetList = listOf(target.findSection(to.section), to.slotNodeId);
  const dragged = sourceList?.grabHandle(from.handle);
  const handle = dragged && targetList?.dropHandle(dragged, sourceList!.translations, to);
  if (handle === undefined) return false;
  const added = { ...to, handle };
  // The section decides which way the link runs. Dragged from node a into a receiving section of
  // node b, the handle becomes the source and b's new one the target; in another section, the new
  // handle is the source.
  const { source: output, target: input } = receivingSectionTypes.includes(to.section)
    ? connectionOf(from, added)
    : connectionOf(added, from);
  connect(designer.flow.manifest, input, output);
  return true;
}

function nodeAt({ nodes, ends }: DesignerStore, place: NodePlace): CanvasNodeStore | undefined {
  return "end" in place ? ends.get(place.end) : nodes.peek(place.nodeId);
}

/**
 * A section of slots has one list for each slot, so the slot's own is taken; other sections count
 * only if handles can be grabbed from them.
 */
function listOf(section: SectionStore | undefined, slotNodeId = ""): HandleCarrier | undefined {
  if (section instanceof SlotsSectionStore) return section.slot(slotNodeId);
  return section && "grabHandle" in section ? (section as SectionStore & HandleCarrier) : undefined;
}

interface HandleEnd {
  readonly place: NodePlace;
  readonly slotNodeId?: string;
  readonly handle: string;
}

function connectionOf(from: HandleEnd, to: HandleEnd): Connection {
  // An end of the flow has no node id: as a source it gives an input handle, as a target its node
  // id stays undefined. A slot matters at the target only.
  return {
    source:
      "end" in from.place
        ? { input_handle: from.handle }
        : { node_id: from.place.nodeId, output_handle: from.handle },
    target: {
      nodeId: "end" in to.place ? undefined : to.place.nodeId,
      slotNodeId: to.slotNodeId,
      handle: to.handle,
    },
  };
}
