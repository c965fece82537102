import { type RefObject, useEffect, useState } from "react";
import type { Dispose } from "#/base/lifetime";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { useDesigner } from "../designer-context";
import { zoomLook } from "./detail-level";
import { DrawQueue } from "./draw-queue";

/** So few nodes are drawn at once. */
const quicklyDrawn = 50;

const listeners = new WeakMap<Element, (isInSight: boolean) => void>();
let watcher: IntersectionObserver | undefined;

/** One for all nodes: a large flow has thousands. */
function watchSight(element: Element, listener: (isInSight: boolean) => void): () => void {
  watcher ??= new IntersectionObserver(
    (entries) => entries.forEach((entry) => listeners.get(entry.target)?.(entry.isIntersecting)),
    { rootMargin: "400px" },
  );
  listeners.set(element, listener);
  watcher.observe(element);
  return () => watcher!.unobserve(element);
}

const queues = new WeakMap<DesignerStore, DrawQueue>();

function queueOf(designer: DesignerStore): DrawQueue {
  const queue = queues.get(designer) ?? new DrawQueue(designer.view.viewport$);
  queues.set(designer, queue);
  return queue;
}

/** Whether people have ever been close enough to an element on the canvas to read it. */
export function useNear(element: RefObject<Element | null>): boolean {
  const designer = useDesigner();
  const [wasNear, setNear] = useState(() => designer.nodes.$.peek().size <= quicklyDrawn);
  useEffect(() => {
    if (wasNear) return undefined;
    const { detail$ } = zoomLook(designer);
    let isInSight = false;
    let leave: Dispose | undefined;
    const follow = () => {
      const isDue = isInSight && detail$.peek() === "full";
      if (isDue) leave ??= queueOf(designer).add(() => setNear(true));
      else leave = void leave?.();
    };
    const stopSight = watchSight(element.current!, (isShown) => {
      isInSight = isShown;
      follow();
    });
    const stopZoom = detail$.subscribe(follow);
    return () => {
      stopSight();
      stopZoom();
      leave?.();
    };
  }, [designer, element, wasNear]);
  return wasNear;
}
