import { batch } from "#/base/cell";
import { rectsIntersect, type XYPosition } from "#/pages/designer/core/geometry";
import type { CanvasNode } from "../canvas-elements";

/**
 * Whoever draws a frame from one point to another selects what shows as a mere shape, too. The canvas takes the others, and
 * those that have just been drawn wherever they are.
 */
export function selectFramed(nodes: readonly CanvasNode[], from: XYPosition, to: XYPosition): void {
  if (!nodes.some(({ hidden }) => hidden)) return;
  const frame = {
    x: Math.min(from.x, to.x),
    y: Math.min(from.y, to.y),
    width: Math.abs(from.x - to.x),
    height: Math.abs(from.y - to.y),
  };
  batch(() => {
    for (const { data, measured, position } of nodes) {
      const { width = 0, height = 0 } = measured ?? {};
      data.store.selected$.set(rectsIntersect(frame, { ...position, width, height }));
    }
  });
}
