/*
 * Draws the card with the cases of a condition node, where an author can add, reorder and drop
 * them. One `EntryDrag` lives as long as the mounted section: rows report to it while something is
 * dragged over them, its mark tells which row draws a drop line, and the card's drop ends the
 * move. For other roles the card has no actions, no space for grips and no tip when empty.
 */
import { useState } from "react";
import type { ConditionCase, ConditionList } from "#/pages/designer/core/condition-list";
import { GripSpace } from "#/pages/designer/handles/rows/drag-grip";
import { useFirstRows } from "#/pages/designer/handles/rows/use-first-rows";
import { useRowKeys } from "#/pages/designer/handles/rows/use-row-keys";
import { EmptySectionTip } from "#/pages/designer/handles/sections/empty-section-tip";
import { SectionCard } from "#/pages/designer/handles/sections/section-card";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { EntryDrag } from "#/pages/flow/handles/entry-drag";
import { useValue } from "#/pages/kit/use-value";
import { ConditionCaseRow } from "./condition-case-row";
import columns from "#/pages/designer/handles/sections/column-titles.module.css";

/** The cases of a condition node, or the way to a first one. */
export function ConditionSection({ list }: { readonly list: ConditionList }) {
  const words = useDesignerTexts();
  // The default case stays the last.
  const [drag] = useState(() => new EntryDrag<ConditionCase>(list, ({ test }) => !test));
  const mark = useValue(drag.mark$);
  // Keeps the cases and leaves out entries that are plain strings.
  const all = useValue(list.$.handles).filter((entry) => typeof entry === "object");
  // `cases` are those to draw now, and `withMore` wraps their rows. `isConnected` is handed over
  // so that the choice of rows can regard connections.
  const [cases, withMore] = useFirstRows(all, isConnected);
  // Were the name itself the React key, renaming a case would mount its row anew and lose the
  // state of its input. The names of all cases go in, not just of those drawn.
  const keys = useRowKeys(all.map(({ name }) => name));
  const isAuthor = list.role === "author";
  const actions = [
    {
      title: words("condition.toggleDefault"),
      icon: "i-material-symbols:keyboard-option-key-rounded",
      active: cases.some(({ test }) => !test),
      onClick: () => list.toggleDefaultHandle(),
    },
    { title: words("condition.addCondition"), icon: "i-codicon:add", onClick: () => list.addNewHandle() },
  ];
  return (
    <SectionCard
      type="conditions"
      icon="i-icon-park-outline:right-branch-one"
      title={words("condition.title")}
      actions={isAuthor ? actions : []}
      onDrop={() => drag.drop()}
    >
      {cases.length > 0 && (
        <HandleRow
          className={columns.titles}
          prefix={isAuthor && <GripSpace />}
          name={words("condition.handleKeyTitle")}
          value={words("condition.handleLogicalTitle")}
        />
      )}
      {withMore(
        cases.map((item) => (
          <ConditionCaseRow
            key={keys.get(item.name)}
            list={list}
            item={item}
            drag={drag}
            dropMark={mark?.entry === item ? mark.side : undefined}
          />
        )),
      )}
      {cases.length === 0 && isAuthor && <EmptySectionTip onClick={() => list.addNewHandle()} />}
    </SectionCard>
  );
}

/** Reads a cell. */
const isConnected = ({ isConnected$ }: ConditionCase): boolean => isConnected$.value;
