/*
 * Draws the heading of a group of handles: a name that can be edited in place, a grip to drag the
 * group and a button to delete it. All three depend on `list.canEditGroups`, while folding depends
 * on `canFold` alone. The component keeps no list state itself; renaming, folding and deleting go
 * to `list`, and dragging goes to `drag`. The group is known by its name throughout.
 */
import { designerClasses } from "#/pages/designer/core/page-markers";
import { DesignerInput } from "#/pages/designer/kit/designer-input";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useRenaming } from "#/pages/designer/kit/use-renaming";
import type { EntryDrag, DropMark } from "#/pages/flow/handles/entry-drag";
import { renamingMessage } from "#/pages/flow/handles/name-refusal";
import type { GroupedHandleList } from "#/pages/flow/model/handle-list";
import { DragGrip, dragOver } from "../rows/drag-grip";
import { DropLine } from "../rows/drop-line";
import styles from "./group-heading.module.css";

interface GroupHeadingProps<Row extends { readonly name: string }> {
  readonly list: GroupedHandleList<Row>;
  readonly group: string;
  /** Whether its handles show. */
  readonly isOpen: boolean;
  /** Some groups always show what they hold. */
  readonly canFold: boolean;
  readonly drag: EntryDrag<Row>;
  /**
   * The side of this heading on which a drop line is drawn; `undefined` draws none.
   */
  readonly dropMark: DropMark<unknown>["side"] | undefined;
}

/** The name of the handles below it. */
export function GroupHeading<Row extends { readonly name: string }>(props: GroupHeadingProps<Row>) {
  const { list, group, isOpen, canFold, drag, dropMark } = props;
  const words = useDesignerTexts();
  // What this returns is spread last into the input below, so its props win over those written
  // before it.
  const renaming = useRenaming({
    name: group,
    // The group names are read when a typed name is checked, not when the heading renders, so the
    // check uses the names of that moment.
    refuse: (typed) => renamingMessage(words, "group", typed, group, list.$.allGroupNames.peek()),
    onRename: (typed) => list.renameGroup(group, typed),
  });
  return (
    <>
      {dropMark === "before" && <DropLine />}
      <HandleRow
        valueOnly
        className={`${styles.heading} ${designerClasses.nodeDragHandle}`}
        prefix={list.canEditGroups && <DragGrip drag={drag} entry={group} />}
        expanded={isOpen}
        {...(canFold && { onExpandedChange: () => list.toggleGroup(group) })}
        onDragOver={(event) => dragOver(event, drag, group)}
        value={
          <DesignerInput
            quiet
            selects="double"
            aria-label={words("handleGroup.fallback")}
            placeholder={words("handleGroup.fallback")}
            readOnly={!list.canEditGroups}
            {...renaming}
          />
        }
        {...(list.canEditGroups && {
          actions: [
            {
              title: words("handleGroup.delete"),
              icon: "i-codicon:trash",
              onClick: () => list.deleteGroup(group),
            },
          ],
        })}
      />
      {dropMark === "after" && <DropLine />}
    </>
  );
}
