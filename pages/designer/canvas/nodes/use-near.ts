import { type RefObject, useEffect, useState } from "react";
import { DisposableBag } from "#/base/lifetime";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { firstRows } from "#/pages/designer/core/first-rows";
import { rectsIntersect } from "#/pages/designer/core/geometry";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { useDesigner } from "../designer-context";
import { zoomLook } from "./detail-level";
import { DrawQueue } from "./draw-queue";

/** So few nodes are drawn at once, with so few handles between them. */
const quicklyDrawn = { nodes: 50, handles: 400 };

function isQuicklyDrawn({ nodes }: DesignerStore): boolean {
  if (nodes.$.peek().size > quicklyDrawn.nodes) return false;
  const handles = Array.from(nodes.$.peek().values(), ({ meta: { $ } }) =>
    [$.allInputHandleNames, $.allOutputHandleNames].map((names$) => firstRows(names$.peek())),
  );
  return handles.flat(2).length <= quicklyDrawn.handles;
}

/** By canvas. */
const queues = new WeakMap<Element, DrawQueue<Element>>();

function queueOn(canvas: Element, designer: DesignerStore): DrawQueue<Element> {
  const known = queues.get(canvas);
  if (known) return known;
  const { detail$ } = zoomLook(designer);
  const queue = new DrawQueue<Element>({
    followView(onMove) {
      const bag = new DisposableBag();
      const resizes = new ResizeObserver(onMove);
      const drags = new AbortController();
      resizes.observe(canvas);
      canvas.addEventListener("mousemove", (event) => (event as MouseEvent).buttons > 0 && onMove(), drags);
      bag.add(designer.view.viewport$.subscribe(onMove));
      bag.add(() => resizes.disconnect());
      bag.add(() => drags.abort());
      return () => bag.dispose();
    },
    isInSight: (node) =>
      detail$.peek() === "full" &&
      rectsIntersect(node.getBoundingClientRect(), canvas.getBoundingClientRect()),
  });
  queues.set(canvas, queue);
  return queue;
}

/** Whether people have ever been close enough to an element on the canvas to read it. Where all is quickly drawn, they are. */
export function useNear(element: RefObject<Element | null>, isQuick = isQuicklyDrawn): boolean {
  const designer = useDesigner();
  const [wasNear, setNear] = useState(() => isQuick(designer));
  useEffect(() => {
    if (wasNear) return undefined;
    const node = element.current!;
    return queueOn(node.closest(`.${designerClasses.canvas}`)!, designer).add(node, () => setNear(true));
  }, [designer, element, wasNear]);
  return wasNear;
}
