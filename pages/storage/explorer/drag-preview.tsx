/*
 * Draws a drag in up to three layers: a cover that is marked as refusing while there is no target,
 * a frame with the target's box, and a card at the pointer with the first chosen entry.
 */
import { FileName } from "#/pages/kit/file-name";
import type { FileEntry } from "../data/file-entry";
import { fileIconOf } from "./file-icon";
import type { RowDrag } from "./use-row-drag";
import styles from "./drag-preview.module.css";

interface DragPreviewProps {
  readonly drag: RowDrag;
  readonly chosen: readonly FileEntry[];
}

/** Shows at the pointer what is being dragged, and whether it may be let go here. */
export function DragPreview({ drag: { x, y, target }, chosen }: DragPreviewProps) {
  // With nothing chosen there is nothing to name on the card, so no layer is drawn.
  const [first] = chosen;
  if (!first) return null;
  return (
    <>
      <div className={styles.cover} data-refused={!target || undefined} />
      {target && <div className={styles.target} style={placeOf(target.box)} />}
      <div className={styles.card} data-aside={target?.isSmall} style={{ left: x, top: y }}>
        <i className={fileIconOf(first)} aria-hidden />
        <FileName name={first.fileName} />
        {chosen.length > 1 && <span className={styles.count}>+{chosen.length}</span>}
      </div>
    </>
  );
}

/**
 * The fields are taken one by one because a DOMRect has them as getters on its prototype, which a
 * spread would miss.
 */
function placeOf({ left, top, width, height }: DOMRect) {
  return { left, top, width, height };
}
