/*
 * Reads from the markup of the page where a dropped wire would make a handle. From the element
 * under the pointer it climbs to the section and the node, checks that the section suits the wire
 * and has room, and then looks for the row to follow. The answer holds both ends for the edit and
 * the element below which the new row appears. Nothing is changed on the way, so NewHandleMark can
 * ask while the wire still moves.
 */
import {
  fromCanvasNodeId,
  getCanvasHandleSlotNodeId,
  getCanvasNodeKind,
} from "#/pages/designer/core/canvas-ids";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import type { DraggedHandle, HandleTarget, NodePlace } from "#/pages/designer/core/edits/drop-handle";
import { designerAttributes, designerClasses } from "#/pages/designer/core/page-markers";
import {
  receivingSectionTypes,
  rightSideSectionTypes,
  type SectionType,
} from "#/pages/designer/core/section-type";
import { canvasIdOf } from "../element-ids";
import type { LooseWire } from "./loose-wire";

interface NewHandlePlace {
  readonly from: DraggedHandle;
  readonly to: HandleTarget;
  /** The new row comes below this element: a row, or else a whole section or slot. */
  readonly zone: Element;
}

const { section, handle: handleMark, level, slotNodeId: slotMark } = designerAttributes;
/**
 * Looks only in the section's own header, so icons deeper inside don't count. The backslashes
 * escape the colon in the class name.
 */
const sectionWithPlace = ":scope > header .i-codicon\\:add";

/** Where a wire that is let go over an element would make a new handle; nothing where no section takes one. */
export function newHandlePlace(
  designer: Pick<DesignerStore, "nodes">,
  { half, handle }: LooseWire,
  below: Element | null,
  pointerY: number,
): NewHandlePlace | undefined {
  const [startId, startHandle] =
    "target" in half ? [half.target, half.targetHandle] : [half.source, half.sourceHandle];
  const element = below?.closest(`[${section}]`);
  const elementId = element?.closest("[data-id]")?.getAttribute("data-id");
  const nodeId = elementId && canvasIdOf(designer, elementId);
  if (!element || !nodeId || nodeId === startId) return undefined;

  const type = element.getAttribute(section) as SectionType;
  // A wire from an input needs a section that gives values, one from an output a section that
  // receives them.
  const takes = handle.side === "left" ? rightSideSectionTypes : receivingSectionTypes;
  const slot = below!.closest(`[${slotMark}]`);
  // Over a slot the section's header doesn't matter: the slot itself must be filled.
  const hasPlace = slot
    ? slot.querySelector(`.${designerClasses.filledSlot}`)
    : element.querySelector(sectionWithPlace);
  if (!takes.includes(type) || !hasPlace) return undefined;

  const row = anchorRow(below!.closest(`.${designerClasses.handleRow}`));
  // The first two characters tell the kind: "g:More" becomes the group "More", "h:text" the handle
  // "text".
  const mark = row?.querySelector(`[${handleMark}]`)?.getAttribute(handleMark);
  const { top, height } = element.getBoundingClientRect();
  return {
    from: {
      place: placeOf(startId),
      side: handle.side,
      slotNodeId: getCanvasHandleSlotNodeId(startHandle),
      handle: handle.name,
    },
    to: {
      place: placeOf(nodeId),
      section: type,
      slotNodeId: slot?.getAttribute(slotMark) ?? undefined,
      anchor: mark ? { [mark.startsWith("g:") ? "group" : "handle"]: mark.slice(2) } : undefined,
      atStart: pointerY < top + height / 3,
    } as HandleTarget,
    zone: row ? lastRowOf(row) : (slot ?? element),
  };
}

function placeOf(canvasId: string): NodePlace {
  const kind = getCanvasNodeKind(canvasId);
  if (kind === "input_node" || kind === "output_node")
    return { end: kind === "input_node" ? "input" : "output" };
  return { nodeId: fromCanvasNodeId(canvasId) };
}

/** The row itself when it can be moved, or the one to which it belongs. */
function anchorRow(row: Element | null): Element | null {
  // Climbs over rows without a mark. Titles at the top of a section have no marked row before them
  // and end in null.
  while (row && !row.querySelector(`[${handleMark}]`)) {
    const before: Element | null = row.previousElementSibling;
    row = before?.classList.contains(designerClasses.handleRow) ? before : null;
  }
  return row;
}

/** Rows below a handle show what is inside its value. */
function lastRowOf(row: Element): Element {
  let last = row;
  // A missing sibling gives NaN and a missing level 0, so both end the loop.
  while (Number(last.nextElementSibling?.getAttribute(level)) > 0) last = last.nextElementSibling!;
  return last;
}
