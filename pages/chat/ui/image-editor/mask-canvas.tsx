/*
 * Takes pointer drags over the picture as brush strokes and paints the strokes of the state on a
 * canvas. A drag doesn't draw by itself: it dispatches points, and the new strokes that come back
 * start a full repaint. Points are stored as shares of the picture, so they land on the same spots
 * when it is shown at another size.
 */
import { type Dispatch, type PointerEvent, useEffect, useRef, useState } from "react";
import { usePointerDrag } from "#/pages/kit/use-pointer-drag";
import type { EditorEvent, EditorState } from "./editor-state";
import { drawStrokes } from "./mask-strokes";
import type { Point, Size } from "./size";
import styles from "./mask-canvas.module.css";

interface MaskCanvasProps {
  /** As large as the picture is shown. */
  readonly size: Size;
  readonly state: EditorState;
  readonly dispatch: Dispatch<EditorEvent>;
  readonly onDrawing: (isDrawing: boolean) => void;
}

const colour = "rgba(82, 117, 255, 0.55)";

/** Lies over the picture and takes the strokes of the brush. */
export function MaskCanvas({ size, state, dispatch, onDrawing }: MaskCanvasProps) {
  const { strokes, brushSize, tool } = state;
  const { width, height } = size;
  const canvas = useRef<HTMLCanvasElement>(null);
  const [pointer, setPointer] = useState<Point>();

  // The bitmap has the pixels of the device: at a ratio of 2, a width of 400 gives 800, and a
  // brush of 52 is drawn 104 wide. All strokes are painted again, as setting the size has emptied
  // the canvas.
  useEffect(() => {
    const element = canvas.current!;
    element.width = width * devicePixelRatio; // empties it, too
    element.height = height * devicePixelRatio;
    drawStrokes(element.getContext("2d")!, strokes, colour, devicePixelRatio);
  }, [strokes, width, height]);

  const pointAt = ({ x, y }: Point): Point => ({ x: share(x, width), y: share(y, height) });
  // The start is kept in pixels, and the way is added to it: from 100, a way of 50 across a width
  // of 400 gives 0.375. The stroke must begin before it is drawn, since draw adds to the last
  // stroke.
  const startStroke = usePointerDrag({
    onStart({ nativeEvent: { offsetX: x, offsetY: y } }) {
      onDrawing(true);
      dispatch({ type: "begin-stroke", point: pointAt({ x, y }) });
      return { x, y };
    },
    onMove: (way, start) =>
      dispatch({ type: "draw", points: [pointAt({ x: start.x + way.x, y: start.y + way.y })] }),
    onEnd: () => onDrawing(false),
  });
  // Serves only the ring that shows the brush, and is not part of a stroke.
  const follow = ({ nativeEvent: { offsetX: x, offsetY: y } }: PointerEvent) => setPointer({ x, y });
  return (
    <div className={styles.mask} data-tool={tool}>
      <canvas
        ref={canvas}
        className={styles.canvas}
        onPointerDown={startStroke}
        onPointerMove={follow}
        onPointerLeave={() => setPointer(undefined)}
      />
      {pointer && (
        <span
          className={styles.brush}
          style={{ width: brushSize, height: brushSize, translate: `${pointer.x}px ${pointer.y}px` }}
        />
      )}
    </div>
  );
}

/** Where the picture ends, the stroke goes along its edge. */
function share(way: number, length: number): number {
  // With a length of 400, a way of -20 gives 0 and one of 500 gives 1.
  return Math.min(Math.max(way / length, 0), 1);
}
