/** The column by which a table is sorted. */
export interface TableSort {
  readonly column: string;
  readonly isDescending: boolean;
}

export interface SortableColumn<Item> {
  readonly key: string;
  /** Puts rows in ascending order. Without it one can't sort by the column. */
  readonly compare?: (a: Item, b: Item) => number;
  /** Further clicks turn the order round, and never end it. */
  readonly staysSorted?: boolean;
}

/** Downwards is the exact reverse of upwards. Without a sort the rows stay as they are. */
export function sortRows<Item>(
  rows: readonly Item[],
  columns: readonly SortableColumn<Item>[],
  sort: TableSort | undefined,
): readonly Item[] {
  const compare = columns.find(({ key }) => key === sort?.column)?.compare;
  if (!compare) return rows;
  const sorted = rows.toSorted(compare);
  return sort!.isDescending ? sorted.toReversed() : sorted;
}

/** What a click on a column's head makes of the order: up, then down, then as it was. */
export function nextSort(
  { key, staysSorted = false }: SortableColumn<never>,
  sort: TableSort | undefined,
): TableSort | undefined {
  if (sort?.column !== key) return { column: key, isDescending: false };
  return sort.isDescending && !staysSorted ? undefined : { column: key, isDescending: !sort.isDescending };
}
