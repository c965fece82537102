import { useReactFlow } from "@xyflow/react";
import { useCallback } from "react";
import type { Dispose } from "#/base/lifetime";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { drawnMs, fitLook } from "./view-limits";

/** Between a panel and the edge of the canvas, in pixels. */
const margin = 16;

/** Moves the view to the settings that have opened beside a node, as far as they lie out of sight. */
export function useViewOfPanels(): (panel: Element) => Dispose {
  const { getViewport, setViewport } = useReactFlow();
  return useCallback(
    (panel) => {
      const timer = setTimeout(() => {
        const [own, canvas] = [panel, panel.closest(`.${designerClasses.canvas}`)!].map((element) =>
          element.getBoundingClientRect(),
        ) as [DOMRect, DOMRect];
        const x = shiftInto([own.left, own.right], [canvas.left + margin, canvas.right - margin]);
        const { y: tools } = fitLook.padding;
        const y = shiftInto([own.top, own.bottom], [canvas.top + tools, canvas.bottom - tools]);
        if (x === 0 && y === 0) return;
        const view = getViewport();
        void setViewport({ ...view, x: view.x + x, y: view.y + y }, { duration: fitLook.duration });
      }, drawnMs);
      return () => clearTimeout(timer);
    },
    [getViewport, setViewport],
  );
}

type Range = readonly [start: number, end: number];

/** How far a range has to move to lie in another. Of one that is too long, the beginning does. */
function shiftInto([start, end]: Range, [first, last]: Range): number {
  return Math.max(Math.min(0, last - end), first - start);
}
