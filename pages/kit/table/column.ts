import type { CSSProperties, ReactNode } from "react";
import type { SortableColumn } from "./sort-rows";

export interface Column<Item> extends SortableColumn<Item> {
  readonly title: string;
  /** As in the template of a grid. */
  readonly width: string;
  readonly draw: (row: Item) => ReactNode;
  /** Stays away where the table is narrow. */
  readonly isSecondary?: boolean;
}

/** Gives a row of the table its columns. */
export function columnsStyle(columns: readonly Pick<Column<never>, "width" | "isSecondary">[]) {
  const widths = (shown: typeof columns) => shown.map(({ width }) => width).join(" ");
  return {
    "--columns": widths(columns),
    "--narrow-columns": widths(columns.filter(({ isSecondary }) => !isSecondary)),
  } as CSSProperties;
}
