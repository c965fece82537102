/*
 * Draws the lines that a snap names, following the view as people pan and zoom, and nothing while
 * the cell holds no snap.
 */
import { useViewport } from "@xyflow/react";
import type { Readable } from "#/base/cell";
import { useValue } from "#/pages/kit/use-value";
import type { Snap } from "./snap";
import styles from "./snap-lines.module.css";

/** The lines along which a dragged node lies, right across the canvas. */
export function SnapLines({ snap$ }: { readonly snap$: Readable<Snap | undefined> }) {
  const snap = useValue(snap$);
  return <div className={styles.place}>{snap && <Lines {...snap} />}</div>;
}

function Lines({ vertical, horizontal }: Snap) {
  // Snaps are in canvas units and styles in pixels: with zoom 2 and x 30, a line at 100 is drawn
  // at 230.
  const { x, y, zoom } = useViewport();
  return (
    <>
      {vertical !== undefined && <i className={styles.vertical} style={{ left: vertical * zoom + x }} />}
      {horizontal !== undefined && <i className={styles.horizontal} style={{ top: horizontal * zoom + y }} />}
    </>
  );
}
