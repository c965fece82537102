import clsx from "clsx";
import type { DragEvent } from "react";
import { designerAttributes, designerClasses } from "#/pages/designer/core/page-markers";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { EntryDrag } from "#/pages/flow/handles/entry-drag";
import styles from "./drag-grip.module.css";

interface DragGripProps<Row extends { readonly name: string }> {
  readonly drag: EntryDrag<Row>;
  readonly entry: Row | string;
}

/** Takes hold of a row or a heading: with the pointer, or with the arrow keys. */
export function DragGrip<Row extends { readonly name: string }>({ drag, entry }: DragGripProps<Row>) {
  const words = useDesignerTexts();
  const name = typeof entry === "string" ? entry : entry.name;
  return (
    <button
      type="button"
      draggable
      className={clsx(styles.grip, designerClasses.noDrag)}
      aria-label={words("handleEditor.move", { name })}
      aria-keyshortcuts="ArrowUp ArrowDown"
      {...{ [designerAttributes.handle]: (typeof entry === "string" ? "g:" : "h:") + name }}
      onDragStart={(event) => {
        showRow(event);
        drag.start(entry);
      }}
      onDragEnd={() => drag.end()}
      onKeyDown={(event) => {
        if (event.key !== "ArrowUp" && event.key !== "ArrowDown") return;
        event.preventDefault();
        event.stopPropagation(); // these keys move nodes too
        drag.step(entry, event.key === "ArrowUp" ? -1 : 1);
      }}
    >
      <i className="i-material-symbols:drag-indicator" aria-hidden />
    </button>
  );
}

/** Keeps the names of what can't be moved below the others. */
export function GripSpace() {
  return <span className={styles.space} />;
}

/** The whole row or section follows the pointer, not the grip alone. */
function showRow({ currentTarget, dataTransfer }: DragEvent): void {
  const row = currentTarget.closest(`.${designerClasses.handleRow}, section`);
  if (row) dataTransfer.setDragImage(row, 8, 14);
}

/** For a row or heading that the pointer crosses with something dragged. */
export function dragOver<Row extends { readonly name: string }>(
  event: DragEvent,
  drag: EntryDrag<Row>,
  entry: Row | string,
): void {
  if (!drag.dragged$.peek()) return;
  event.preventDefault();
  drag.over(entry);
}
