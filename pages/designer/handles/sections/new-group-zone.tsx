/*
 * Draws a zone that turns a dropped row into the start of a new group, through the drag it shares
 * with the rows.
 */
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { EntryDrag } from "#/pages/flow/handles/entry-drag";
import styles from "./new-group-zone.module.css";

interface NewGroupZoneProps {
  readonly drag: Pick<EntryDrag<never>, "over" | "dropAsGroup">;
}

/** A row that is dropped here gets a heading of its own. */
export function NewGroupZone({ drag }: NewGroupZoneProps) {
  const words = useDesignerTexts();
  return (
    <div
      className={styles.zone}
      onDragOver={(event) => {
        // Without this, the browser wouldn't allow a drop here.
        event.preventDefault();
        drag.over(undefined);
      }}
      onDrop={(event) => {
        // Keeps the drop from bubbling to the section card, whose own handler would call
        // `drag.drop()` as well.
        event.stopPropagation();
        drag.dropAsGroup();
      }}
    >
      <i className="i-codicon:add" aria-hidden /> {words("handleGroup.dropAdd")}
    </div>
  );
}
