import { type ReactNode, useMemo, useState } from "react";
import { derive } from "#/base/cell";
import { sameItems } from "#/base/equality";
import { oncePerObject } from "#/base/once-per-object";
import { firstRowCount, firstRows, lastRowCount } from "#/pages/designer/core/first-rows";
import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import type { GroupedHandleList } from "#/pages/flow/model/handle-list";
import { useValue } from "#/pages/kit/use-value";

/** Puts among what is drawn the row that brings more: before the last ones, unless another place is told. */
type WithMore = (drawn: readonly ReactNode[], place?: number) => readonly ReactNode[];

/** Those rows of a list that are drawn, which are all unless it is very long. */
export function useFirstRows<Row>(
  all: readonly Row[],
  isNeeded?: (row: Row) => boolean,
): readonly [rows: readonly Row[], withMore: WithMore] {
  const words = useDesignerTexts();
  const [count, setCount] = useState(firstRowCount);
  const rows = useValue(
    useMemo(() => derive(() => firstRows(all, isNeeded, count), sameItems), [all, isNeeded, count]),
  );
  const others = all.length - rows.length;
  const more = (
    <HandleRow
      key="more"
      valueOnly
      value={
        <DesignerButton variant="outline" onClick={() => setCount(count + firstRowCount)}>
          {words("components.more", { count: others })}
        </DesignerButton>
      }
    />
  );
  return [
    rows,
    (drawn, place = drawn.length - lastRowCount) => (others > 0 ? drawn.toSpliced(place, 0, more) : drawn),
  ];
}

type ListWithLinks = Pick<GroupedHandleList<object>, "$">;

/** Whether links end at an entry of a list, or it is the heading of others. Reads a cell. */
export const isNeededIn = oncePerObject(
  ({ $ }: ListWithLinks) =>
    (entry: { readonly name: string } | string): boolean =>
      typeof entry === "string" || $.connected.value.has(entry.name),
);
