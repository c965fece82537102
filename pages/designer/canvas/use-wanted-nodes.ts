/*
 * Waits for node ids to be put in the flow's cell of wanted nodes, then centres the view on one
 * node or fits several into it. The ids are looked up only after a short delay, so nodes added a
 * moment ago can be found.
 */
import { useReactFlow } from "@xyflow/react";
import { useEffect } from "react";
import { observe } from "#/base/cell";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { wantedNodesOf } from "#/pages/designer/core/wanted-nodes";
import { detailAt } from "./nodes/detail-level";
import { drawnMs, fitLook } from "./view-limits";

/** Brings the nodes into view that somebody wants to see. */
export function useWantedNodes({ flow, nodes }: DesignerStore): void {
  const { fitBounds, getNodesBounds, getZoom, setCenter } = useReactFlow();
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const wanted$ = wantedNodesOf(flow);
    const show = (ids: readonly string[]) => {
      // Emptied first, so a request is used up even when none of its nodes is found.
      wanted$.set(undefined);
      const found = ids.flatMap((id) => nodes.peek(id) ?? []);
      if (found.length === 0) return;
      const bounds = getNodesBounds(found.map(({ elementId }) => elementId));
      if (found.length > 1) return void fitBounds(bounds, fitLook);
      const { x, y, width, height } = bounds;
      const zoom = detailAt(getZoom()) === "full" ? getZoom() : 1;
      // A node without a measured size counts as 400 by 200: at x 100 its centre is 300.
      void setCenter(x + (width || 400) / 2, y + (height || 200) / 2, { duration: fitLook.duration, zoom });
    };
    const stop = observe(wanted$, (ids) => {
      // A newer request replaces one that is still waiting.
      clearTimeout(timer);
      if (ids) timer = setTimeout(show, drawnMs, ids);
    });
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, [flow, nodes, fitBounds, getNodesBounds, getZoom, setCenter]);
}
