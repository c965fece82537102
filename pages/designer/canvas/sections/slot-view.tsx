/*
 * Draws one slot for two kinds of people. Somebody who edits the task block itself gets a delete
 * button and settings that fold out as OwnSlot; somebody who uses the block in a flow gets the
 * status of the slot and a button into its flow. Which of them applies follows from the designer
 * in the context, and both can be absent. If a flow fills the slot, its inputs are listed below.
 */
import { useState } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { openSlotflow } from "#/pages/designer/blocks/block-edits";
import type { TaskBlockDesigner } from "#/pages/designer/blocks/task-block-designer";
import { DesignerStore } from "#/pages/designer/core/designer-store";
import type { CanvasNodeStore } from "#/pages/designer/core/graph/canvas-node-store";
import { NodeStore } from "#/pages/designer/core/graph/node-store";
import { designerAttributes, designerClasses } from "#/pages/designer/core/page-markers";
import type { FilledSlot, SlotDefinition } from "#/pages/designer/core/sections/slots-section-store";
import { HandleListRow } from "#/pages/designer/handles/rows/handle-list-row";
import { isNeededIn, useFirstRows } from "#/pages/designer/handles/rows/use-first-rows";
import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { MiniButton } from "#/pages/designer/kit/mini-button";
import { tooltipProps } from "#/pages/designer/kit/tooltip-props";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { EntryDrag } from "#/pages/flow/handles/entry-drag";
import type { HandleRowStore } from "#/pages/flow/handles/handle-row-store";
import { isAdditional } from "#/pages/flow/handles/handle-source";
import { confirmAction } from "#/pages/kit/confirmation";
import { DesignerIcon } from "#/pages/kit/icons/designer-icon";
import { useAction } from "#/pages/kit/use-action";
import { useValue } from "#/pages/kit/use-value";
import { useAnyDesigner } from "../designer-context";
import { OwnSlot } from "./own-slot";
import { SlotStatus } from "./slot-status";
import styles from "./slot-view.module.css";

interface SlotViewProps {
  readonly node: CanvasNodeStore;
  readonly definition: SlotDefinition;
  /** Nothing while no flow fills the slot. */
  readonly filled: FilledSlot | undefined;
}

/** One place for a flow of the user's own: what it is, how its flow fares, and the way into that. */
export function SlotView({ node, definition, filled }: SlotViewProps) {
  const { slotNodeId, title, icon, description = "" } = definition;
  const words = useDesignerTexts();
  const designer = useAnyDesigner();
  const { run } = useAction();
  const [isOpen, setOpen] = useState(false);
  // Set only for an editable designer that isn't a DesignerStore. It can't be set together with
  // user, which asks for the opposite.
  const author = !(designer instanceof DesignerStore) && designer.editable ? designer : undefined;
  // Doesn't ask for editable: in a flow that can only be read the status still shows, and only the
  // button into the flow goes away.
  const user =
    designer instanceof DesignerStore && node instanceof NodeStore ? { designer, node } : undefined;

  function remove({ block }: TaskBlockDesigner): Promise<void> {
    const action = words("nodeActions.delete");
    // Only the first line of the text is used as the question. The shortcut is left empty, as the
    // deletion starts from a button here.
    const [object] = words("nodeActions.deleteConfirm", { name: title || slotNodeId, shortcut: "" }).split(
      "\n",
    );
    // The removal is handed over as a callback, so that confirmAction decides when it runs.
    return confirmAction({ title: action, object: object!, action, danger: true }, () =>
      block.removeSlot(slotNodeId),
    );
  }

  // The button calls openSlotflow for an empty slot too, then in the danger style and with the
  // label for something unset. Clicking the gear flips isOpen, which shows both the settings and
  // the delete button, so a slot can't be deleted while its settings are folded.
  return (
    <div className={styles.slot} {...{ [designerAttributes.slotNodeId]: slotNodeId }}>
      <div className={styles.banner}>
        <DesignerIcon
          src={icon}
          className={styles.icon}
          fallback={<i className={`i-qlementine-icons:empty-slot-16 ${styles.icon}`} aria-hidden />}
        />
        <div className={styles.name} {...tooltipProps(`${slotNodeId} ${title ?? ""}\n${description}`, "top")}>
          <div>{shownLine(title || slotNodeId)}</div>
          <div className={styles.id}>
            <i className="i-qlementine-icons:empty-slot-16" aria-hidden /> {shownLine(slotNodeId)}
          </div>
        </div>
        {user && <SlotStatus run={user.node.run} slotNodeId={slotNodeId} />}
        {user && designer.editable && (
          <span className={filled && designerClasses.filledSlot}>
            <DesignerButton
              variant={filled ? "outline" : "danger"}
              onClick={() => void run(() => openSlotflow(user.designer, user.node.nodeId, slotNodeId))}
            >
              {filled ? words("slots.inline") : words("inputHandleEditor.unset")}
            </DesignerButton>
          </span>
        )}
        {author && isOpen && (
          <MiniButton
            label={words("nodeActions.delete")}
            icon="i-codicon:trash"
            onClick={() => void remove(author)}
          />
        )}
        {author && (
          <MiniButton
            label={words("blockEditor.slotNodeConfig")}
            icon="i-codicon:gear"
            aria-expanded={isOpen}
            onClick={() => setOpen(!isOpen)}
          />
        )}
      </div>
      {author && isOpen && <OwnSlot designer={author} definition={definition} />}
      {filled && <SlotInputs key={filled.slotNodeId} slot={filled} />}
    </div>
  );
}

/** What the node gives to the flow in one of its slots, beside what the slot does. */
function SlotInputs({ slot }: { readonly slot: FilledSlot }) {
  // Made once per mount and bound to the slot given then. SlotView therefore uses the slot's id as
  // the key, so that another slot gets a drag of its own.
  const [drag] = useState(() => new EntryDrag<HandleRowStore>(slot, isAdditional));
  const mark = useValue(drag.mark$);
  // isNeededIn goes along to tell useFirstRows which rows matter in this slot; withMore later
  // wraps the rows that are drawn.
  const [entries, withMore] = useFirstRows(useValue(slot.$.handles), isNeededIn(slot));
  // The list can also hold entries that aren't objects. They are left out, since the lines below
  // need a row with a name.
  const rows = entries.filter((entry) => typeof entry === "object");
  // The drop is taken on the container, so it also counts between two rows. The mark goes only to
  // the row that the drag points at.
  return (
    <div onDrop={() => drag.drop()}>
      {withMore(
        rows.map((row) => (
          <HandleListRow
            key={row.name}
            list={slot}
            row={row}
            drag={drag}
            dropMark={mark?.entry === row ? mark.side : undefined}
          />
        )),
      )}
    </div>
  );
}
