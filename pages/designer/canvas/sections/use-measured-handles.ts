import { useUpdateNodeInternals } from "@xyflow/react";
import { useEffect } from "react";
import type { CanvasNodeStore } from "#/pages/designer/core/graph/canvas-node-store";
import type { AnyHandleList } from "#/pages/flow/model/handle-list";

/** Lets links follow their rows to new places: the canvas looks by itself only when a node changes its size. */
export function useMeasuredHandles({ elementId }: CanvasNodeStore, list: AnyHandleList): void {
  const measure = useUpdateNodeInternals();
  useEffect(() => list.onDidHandleIndexChange(() => measure(elementId)), [measure, elementId, list]);
}
