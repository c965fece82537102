import { type RefObject, useEffect, useState } from "react";
import { derive, untracked } from "#/base/cell";
import { DisposableBag } from "#/base/lifetime";
import type { DesignerStore } from "#/pages/designer/core/designer-store";
import { rectsIntersect } from "#/pages/designer/core/geometry";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { useDesigner } from "../designer-context";
import { zoomLook } from "./detail-level";
import { DrawQueue } from "./draw-queue";
import { rowsOf } from "./stand-in-layout";

const mostNodes = 50;

/** So few rows are drawn at once, and so few by and by, however far away people are. */
const mostRows = { atOnce: 170, fromFar: 400 };

/** How many rows there are to draw. Reads cells. */
const rowsIn = ({ nodes }: DesignerStore): number => (nodes.size > mostNodes ? Infinity : rowsOf(nodes));

const isQuicklyDrawn = (designer: DesignerStore): boolean =>
  untracked(() => rowsIn(designer)) <= mostRows.atOnce;

/** By canvas. */
const queues = new WeakMap<Element, DrawQueue<Element>>();

function queueOn(canvas: Element, designer: DesignerStore): DrawQueue<Element> {
  const known = queues.get(canvas);
  if (known) return known;
  const { detail$ } = zoomLook(designer);
  const rows$ = derive(() => rowsIn(designer));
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
      (detail$.peek() === "full" || rows$.peek() <= mostRows.fromFar) &&
      rectsIntersect(node.getBoundingClientRect(), canvas.getBoundingClientRect()),
  });
  queues.set(canvas, queue);
  return queue;
}

interface NearOptions {
  readonly isQuick?: (designer: DesignerStore) => boolean;
  /** Whether the element waits for most of what it will show. When that comes, it is drawn in its turn. */
  readonly isWaiting?: boolean;
  /** People are at work in it: nothing there may go. */
  readonly isInUse?: boolean;
}

/** Whether people have ever been close enough to an element on the canvas to read it. Where all is quickly drawn, they are. */
export function useNear(element: RefObject<Element | null>, options: NearOptions = {}): boolean {
  const { isQuick = isQuicklyDrawn, isWaiting = false, isInUse = false } = options;
  const designer = useDesigner();
  const [wasNear, setNear] = useState(() => isQuick(designer));
  const [hasWaited, setHasWaited] = useState(isWaiting);
  if (hasWaited !== isWaiting) {
    setHasWaited(isWaiting);
    if (!isWaiting && !isInUse) setNear(isQuick(designer));
  }
  useEffect(() => {
    if (wasNear) return undefined;
    const node = element.current!;
    return queueOn(node.closest(`.${designerClasses.canvas}`)!, designer).add(node, () => setNear(true));
  }, [designer, element, wasNear]);
  return wasNear;
}
