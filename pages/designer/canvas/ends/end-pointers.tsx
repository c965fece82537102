/*
 * Shows a button for an end of the flow that is out of sight, and moves the view there on a click.
 * EndPointers picks the ends that exist; EndPointer follows the viewport, the node's place and
 * size and the size of the canvas, and leaves the geometry to endPointer.
 */
import { useReactFlow, useShallow, useViewportStore } from "@xyflow/react";
import type { CSSProperties } from "react";
import { flowEnds } from "#/pages/designer/core/designer-services";
import type { CanvasNodeStore } from "#/pages/designer/core/graph/canvas-node-store";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";
import { useDesigner } from "../designer-context";
import { endPointer } from "./end-pointer";
import styles from "./end-pointers.module.css";

/** Arrows that lead to the ends of a flow while these are out of sight. */
export function EndPointers() {
  const { ends } = useDesigner();
  return flowEnds.map((end) => {
    const node = ends.get(end);
    return node && <EndPointer key={end} node={node} isInput={end === "input"} />;
  });
}

function EndPointer({ node, isInput }: { readonly node: CanvasNodeStore; readonly isInput: boolean }) {
  const words = useDesignerTexts();
  const viewport = useValue(useDesigner().view.viewport$);
  const position = useValue(node.ui.position$);
  // Until the node has been measured, an assumed size stands in, so that an arrow can be placed
  // already.
  const size = useValue(node.measured$) ?? { width: 400, height: 200 };
  // The selector builds a new object at each call; useShallow compares its fields, so that an
  // unchanged size doesn't count as a change.
  const canvas = useViewportStore(useShallow(({ width, height }) => ({ width, height })));
  const { getViewport, screenToFlowPosition, setViewport } = useReactFlow();
  // Undefined while the viewport or the position isn't known yet, and also when the node is in
  // sight.
  const pointer = viewport && position && endPointer({ ...position, ...size }, viewport, canvas);
  if (!pointer) return null;
  const { x, y, angle } = pointer;
  return (
    <button
      // It begins anew, and fades away again, each time that the view moves.
      key={`${x} ${y}`}
      type="button"
      className={styles.pointer}
      style={{ "--x": `${x}px`, "--y": `${y}px`, "--angle": `${angle}deg` } as CSSProperties}
      aria-label={words(isInput ? "inputHandleEditor.title" : "outputHandleEditor.title")}
      onClick={({ clientX, clientY }) => {
        const { zoom, ...from } = getViewport();
        // The click in canvas coordinates, the same as those of the node's position.
        const here = screenToFlowPosition({ x: clientX, y: clientY });
        // The node's head comes under the pointer.
        const way = { x: here.x - position.x - 50, y: here.y - position.y - 50 };
        // The way is measured on the canvas, but a viewport's offset in pixels of the screen,
        // hence the zoom. At 0.5, a click at 400 and a node at 2000 give a way of -1650 and shift
        // the view by -825.
        const next = { x: from.x + way.x * zoom, y: from.y + way.y * zoom, zoom };
        void setViewport(next, { duration: 150 });
      }}
    >
      <i className={`i-codicon:arrow-left ${styles.arrow}`} aria-hidden />
      <i className={isInput ? "i-carbon:port-input" : "i-carbon:port-output"} aria-hidden />
    </button>
  );
}
