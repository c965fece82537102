/*
 * Puts a button on each corner of the outpaint frame and turns pulls and arrow keys into small
 * steps. A step goes through dragCorner with the current layout, and the resulting choice is
 * dispatched, which leads to a new layout for the next step.
 */
import type { Dispatch, KeyboardEvent } from "react";
import { usePointerDrag } from "#/pages/kit/use-pointer-drag";
import { useTranslate } from "#/pages/kit/use-translate";
import type { EditorEvent } from "./editor-state";
import { dragCorner, type FrameCorner, type OutpaintLayout } from "./outpaint-frame";
import type { Point } from "./size";
import styles from "./frame-corners.module.css";

interface FrameCornersProps {
  readonly layout: OutpaintLayout;
  readonly dispatch: Dispatch<EditorEvent>;
}

/**
 * The signs tell which sides meet at the corner: -1 is left or top, 1 is right or bottom.
 */
const corners: readonly FrameCorner[] = [
  { x: -1, y: -1 },
  { x: 1, y: -1 },
  { x: -1, y: 1 },
  { x: 1, y: 1 },
];

const keyWays = new Map<string, Point>([
  ["ArrowLeft", { x: -16, y: 0 }],
  ["ArrowRight", { x: 16, y: 0 }],
  ["ArrowUp", { x: 0, y: -16 }],
  ["ArrowDown", { x: 0, y: 16 }],
]);

/** What one pulls to make the frame larger. */
export function FrameCorners({ layout, dispatch }: FrameCornersProps) {
  return corners.map((corner) => (
    <Corner
      key={`${corner.x} ${corner.y}`}
      corner={corner}
      onMove={(way) => dispatch({ type: "drag-frame", choice: dragCorner(layout, corner, way) })}
    />
  ));
}

interface CornerProps {
  readonly corner: FrameCorner;
  readonly onMove: (way: Point) => void;
}

function Corner({ corner, onMove }: CornerProps) {
  const t = useTranslate();
  // The way counts from where the drag began, and the object from onStart remembers how much of it
  // was passed on. Ways of 10 and then 25 give steps of 10 and 15.
  const startDrag = usePointerDrag({
    onStart: () => ({ x: 0, y: 0 }),
    // The frame is drawn smaller while it grows, so each step counts by itself.
    onMove(way, last) {
      onMove({ x: way.x - last.x, y: way.y - last.y });
      Object.assign(last, way);
    },
  });

  function moveByKey(event: KeyboardEvent): void {
    const way = keyWays.get(event.key);
    if (!way) return;
    // Keeps the arrow key from scrolling the page as well. Other keys have returned before this
    // and work as usual.
    event.preventDefault();
    onMove(way);
  }
  return (
    <button
      type="button"
      className={styles.corner}
      aria-label={t("imageEditor.tools.outpaint")}
      data-x={corner.x}
      data-y={corner.y}
      onPointerDown={startDrag}
      onKeyDown={moveByKey}
    />
  );
}
