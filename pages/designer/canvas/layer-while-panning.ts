import type { ReactFlowProps } from "@xyflow/react";
import type { RefObject } from "react";
import { detailAt } from "./nodes/detail-level";

/**
 * Marks a canvas while its view is shifted, so that the browser moves one painting of it. Each zoom needs a painting of
 * its own, and from far away the browser takes longer to sort all that is in sight into layers than to paint it.
 */
export function layerWhilePanning(
  canvas: RefObject<HTMLElement | null>,
): Pick<ReactFlowProps, "onMove" | "onMoveEnd"> {
  let lastZoom: number | undefined;
  return {
    onMove(_event, { zoom }) {
      canvas.current?.toggleAttribute("data-pans", zoom === lastZoom && detailAt(zoom) === "full");
      lastZoom = zoom;
    },
    onMoveEnd: () => canvas.current?.removeAttribute("data-pans"),
  };
}
