import { type ReactNode, useMemo, useState } from "react";
import { derive, type Readable } from "#/base/cell";
import { sameItems } from "#/base/equality";
import { firstRowCount, firstRows } from "#/pages/designer/core/first-rows";
import { DesignerButton } from "#/pages/designer/kit/designer-button";
import { HandleRow } from "#/pages/designer/kit/handle-row";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useValue } from "#/pages/kit/use-value";

/** Those rows of a list that are drawn, which are all unless it is very long, and a last one that brings more of them. */
export function useFirstRows<Row>(
  all: readonly Row[],
  isNeeded?: (row: Row) => boolean,
): readonly [rows: readonly Row[], more: ReactNode] {
  const words = useDesignerTexts();
  const [count, setCount] = useState(firstRowCount);
  const rows = useValue(
    useMemo(() => derive(() => firstRows(all, isNeeded, count), sameItems), [all, isNeeded, count]),
  );
  const others = all.length - rows.length;
  const more = others > 0 && (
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
  return [rows, more];
}

/** Links end at it. Reads a cell. */
export function isConnectedRow(entry: { readonly isConnected$: Readable<boolean> } | string): boolean {
  return typeof entry === "object" && entry.isConnected$.value;
}
