import { useReactFlow } from "@xyflow/react";
import { useEffect } from "react";
import { derive } from "#/base/cell";
import { relayout } from "#/pages/designer/core/edits/relayout";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import { fitLook } from "../view-limits";

/** Nodes grow while they are drawn for the first time, and when their packages have come. */
const settledAfterMs = 300;

/** Puts a flow in order that waits for it, as soon as its nodes have their sizes. For whoever works on it, nothing moves. */
export function AwaitedOrder() {
  const designer = useDesigner();
  const { fitView } = useReactFlow();
  const isAwaited = useValue(designer.awaitsOrder$);
  useEffect(() => {
    if (!isAwaited) return undefined;
    const { fetchingPackages$ } = designer.services.project;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const arrange = () => {
      if (fetchingPackages$.peek().length > 0) return;
      designer.awaitsOrder$.set(false);
      if (document.activeElement?.closest(`.${designerClasses.root}`)) return;
      relayout(designer);
      // The nodes have their new places once they are drawn again.
      requestAnimationFrame(() => void fitView(fitLook));
    };
    const sizes$ = derive(() => [
      fetchingPackages$.value,
      ...[...designer.nodes.values()].map(({ measured$ }) => measured$.value),
    ]);
    const wait = () => {
      clearTimeout(timer);
      timer = setTimeout(arrange, settledAfterMs);
    };
    const stop = sizes$.subscribe(wait);
    wait();
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, [designer, fitView, isAwaited]);
  return null;
}
