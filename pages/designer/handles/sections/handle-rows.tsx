/*
 * Lays out a list of handles as one flat run of keyed nodes: ungrouped rows, groups under their
 * headings, a drop zone for a new group, then the additional handles. HandleRows first cuts the
 * list with useFirstRows, splits what is left with groupHandles, and draws it through drawRow and
 * drawGroup. Since all rows are siblings with stable keys, a row that moves between groups stays
 * mounted. Folded groups still show the rows that useUrgentRows returns.
 */
import { isValidElement, type ReactNode, useMemo, useState } from "react";
import { derive } from "#/base/cell";
import { sameItems } from "#/base/equality";
import { lastRowCount } from "#/pages/designer/core/first-rows";
import type { EntryDrag } from "#/pages/flow/handles/entry-drag";
import { groupHandles } from "#/pages/flow/handles/handle-groups";
import type { HandleRowStore } from "#/pages/flow/handles/handle-row-store";
import { isAdditional, no$ } from "#/pages/flow/handles/handle-source";
import type { GroupedHandleList } from "#/pages/flow/model/handle-list";
import { useValue } from "#/pages/kit/use-value";
import { useHandleEditor } from "../handle-editor-context";
import { HandleListRow } from "../rows/handle-list-row";
import { isNeededIn, useFirstRows } from "../rows/use-first-rows";
import { useRowKeys } from "../rows/use-row-keys";
import { AdditionalHeading } from "./additional-heading";
import { GroupHeading } from "./group-heading";
import { NewGroupZone } from "./new-group-zone";

interface HandleRowsProps {
  readonly list: GroupedHandleList<HandleRowStore>;
  readonly drag: EntryDrag<HandleRowStore>;
  readonly isOutput: boolean;
  /** Its groups can be folded. */
  readonly folds: boolean;
  /** Only the first input of a condition goes on to its outputs; the others are there to ask about. */
  readonly isCondition: boolean;
}

/** The handles of a list under their headings. They stay the same rows wherever they are moved. */
export function HandleRows({ list, drag, isOutput, folds, isCondition }: HandleRowsProps) {
  const all = useValue(list.$.handles);
  const [entries, withMore] = useFirstRows(all, isNeededIn(list));
  const folded = useValue(list.$.groupCollapsed);
  const mark = useValue(drag.mark$);
  const dragged = useValue(drag.dragged$);
  const urgent = useUrgentRows(entries);
  // Only an author whose list takes additional handles, outside a condition, gets a heading with a
  // button to add them. It stands there even while there are none.
  const definesAdditional = useValue(list.$.takesAdditional ?? no$) && list.role === "author" && !isCondition;
  const [isAdditionalOpen, setAdditionalOpen] = useState(true);
  const rows = entries.filter((entry) => typeof entry === "object");
  // Keys are made from all handles, not just the entries drawn now, so that they don't depend on
  // how much of the list is shown.
  const keys = useRowKeys(all.flatMap((entry) => (typeof entry === "object" ? entry.name : [])));
  // For a condition, each row but the first counts as additional: of the inputs a, b and c, b and
  // c do. `rows` leaves out the group names, so `rows[0]` is a handle.
  const { ungrouped, groups, additional } = isCondition
    ? groupHandles(rows, (row) => row !== rows[0])
    : groupHandles(entries, isAdditional);

  const markOf = (entry: HandleRowStore | string) => (mark?.entry === entry ? mark.side : undefined);
  const drawRow = (row: HandleRowStore): ReactNode => (
    <HandleListRow key={keys.get(row.name)} list={list} row={row} drag={drag} dropMark={markOf(row)} />
  );
  const drawGroup = ({ group, handles }: (typeof groups)[number]): readonly ReactNode[] => {
    // Folding a group whose rows are all urgent would hide nothing, so it isn't offered. An empty
    // group can't fold either, as `every` is true for an empty array; it then counts as closed.
    const canFold = folds && !handles.every((row) => urgent.includes(row));
    const isOpen = canFold ? !folded.has(group) : handles.length > 0;
    const heading = (
      <GroupHeading key={`g:${group}`} {...{ list, group, isOpen, canFold, drag }} dropMark={markOf(group)} />
    );
    // A closed group of three handles, one of them connected, gives its heading and that one row.
    return [heading, ...handles.filter((row) => isOpen || urgent.includes(row)).map(drawRow)];
  };
  const addAdditional = () => {
    // Opened first, because a closed section would leave the new row undrawn.
    setAdditionalOpen(true);
    list.addNewHandle(true);
  };
  const drawn = [
    ...ungrouped.map(drawRow),
    ...groups.flatMap(drawGroup),
    list.canEditGroups && !isCondition && typeof dragged === "object" && (
      <NewGroupZone key="new" drag={drag} />
    ),
    (definesAdditional || additional.length > 0) && (
      <AdditionalHeading
        key="additional"
        isOutput={isOutput}
        isOpen={isAdditionalOpen && additional.length > 0}
        onToggle={additional.length > 0 ? () => setAdditionalOpen(!isAdditionalOpen) : undefined}
        onAdd={definesAdditional ? addAdditional : undefined}
      />
    ),
    ...(definesAdditional && !isAdditionalOpen ? [] : additional.map(drawRow)),
  ];
  // Others are missing before the last ones, which may be folded away.
  const next = entries.at(-lastRowCount);
  // Has to match the keys given above: the row key as a string, or `g:` and the name for a
  // heading. React keeps keys as strings, hence the template around the row key.
  const nextKey = typeof next === "object" ? `${keys.get(next.name)}` : `g:${next}`;
  // Conditions that don't hold leave `false` in `drawn`, which isValidElement passes over. If the
  // entry isn't drawn, as in a folded group, the index is -1 and the end of the list is used
  // instead.
  const place = drawn.findIndex((node) => isValidElement(node) && node.key === nextKey);
  return withMore(drawn, place < 0 ? drawn.length : place);
}

/** Rows that show in folded groups too: those that are connected, and those with something to mend. */
function useUrgentRows(entries: readonly (HandleRowStore | string)[]): readonly HandleRowStore[] {
  const { hidesErrors = false } = useHandleEditor();
  // Connection and error cells are read inside `derive`, so the result follows them without a new
  // render of the list. With `hidesErrors`, only connected rows count as urgent.
  const urgent$ = useMemo(() => {
    const isUrgent = ({ isConnected$, error$ }: HandleRowStore) =>
      isConnected$.value || (!hidesErrors && error$.value !== undefined);
    // Only rows below a heading can be hidden.
    return derive(
      () => groupHandles(entries, isAdditional).groups.flatMap(({ handles }) => handles.filter(isUrgent)),
      sameItems,
    );
  }, [entries, hidesErrors]);
  return useValue(urgent$);
}
