import type { ReactNode } from "react";
import type { SortableColumn } from "./sort-rows";

export interface Column<Item> extends SortableColumn<Item> {
  readonly title: string;
  /** As in the template of a grid. */
  readonly width: string;
  readonly draw: (row: Item) => ReactNode;
}

/** Gives a row of the table its columns. */
export function columnsStyle(columns: readonly { readonly width: string }[]) {
  return { gridTemplateColumns: columns.map(({ width }) => width).join(" ") };
}
