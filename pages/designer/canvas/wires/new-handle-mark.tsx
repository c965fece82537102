/*
 * Draws a mark on the canvas while a loose wire hangs over a place that would take a new handle.
 * The end of the wire is turned from flow into screen coordinates to find the element below it,
 * and newHandlePlace judges that element.
 */
import { type ConnectionState, useConnection, useReactFlow } from "@xyflow/react";
import { designerAttributes, designerClasses } from "#/pages/designer/core/page-markers";
import { useDesigner } from "../designer-context";
import { canvasIdOf } from "../element-ids";
import { wireFrom } from "./loose-wire";
import { newHandlePlace } from "./new-handle-place";
import styles from "./new-handle-mark.module.css";

/** Shows where a new handle would come to stand if people let their wire go now. */
export function NewHandleMark() {
  const designer = useDesigner();
  const { flowToScreenPosition } = useReactFlow();
  const end = useConnection(endOfLooseWire);
  if (!designer.editable || !end) return null;
  const pointer = flowToScreenPosition(end);
  const below = document.elementFromPoint(pointer.x, pointer.y);
  const wire = wireFrom(canvasIdOf(designer, end.nodeId), end.handleId, end.type);
  const place = newHandlePlace(designer, wire, below, pointer.y);
  // The tip of an empty section already says it.
  if (!place || place.zone.querySelector(`[${designerAttributes.dropOrClick}]`)) return null;
  const { left, width, bottom } = place.zone.getBoundingClientRect();
  // In the upper third of a section, with no row to follow, the new handle goes first, so the mark
  // moves from the bottom of the zone to just below the header.
  const header = place.to.atStart && !place.to.anchor && place.zone.querySelector(":scope > header");
  const top = header ? header.getBoundingClientRect().bottom : bottom;
  const canvas = place.zone.closest(`.${designerClasses.canvas}`)!.getBoundingClientRect();
  // Screen positions become offsets in the canvas: a zone at 500 in a canvas that begins at 200
  // gets left 300.
  return <div className={styles.mark} style={{ left: left - canvas.left, width, top: top - canvas.top }} />;
}

function endOfLooseWire({ inProgress, to, toNode, fromNode, fromHandle }: ConnectionState) {
  if (!inProgress || toNode || !fromHandle.id) return undefined;
  return { ...to, nodeId: fromNode.id, handleId: fromHandle.id, type: fromHandle.type };
}
