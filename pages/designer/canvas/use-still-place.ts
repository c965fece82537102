import { useReactFlow } from "@xyflow/react";
import { useEffect } from "react";
import type { DesignerStore } from "#/pages/designer/core/designer-store";

/** Moves the view with a node that had to make room, so that it stays before the eyes of whoever works in it. */
export function useStillPlace({ onMadeRoom }: DesignerStore): void {
  const { getViewport, setViewport } = useReactFlow();
  useEffect(
    () =>
      onMadeRoom((distance) => {
        const { x, y, zoom } = getViewport();
        void setViewport({ x, y: y - distance * zoom, zoom });
      }),
    [onMadeRoom, getViewport, setViewport],
  );
}
