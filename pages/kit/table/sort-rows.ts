import type { Row } from "../long-list/row-heights";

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

/** Keeps the rows of one table in order. A row that comes or changes costs little more than one look at the others. */
export class RowSorter<Item extends Row> {
  #compare: SortableColumn<Item>["compare"];
  /** As they stood last, upwards. */
  #sorted: readonly Item[] = [];

  /** Downwards is the exact reverse of upwards. Without a sort the rows stay as they are. */
  sort(
    rows: readonly Item[],
    columns: readonly SortableColumn<Item>[],
    sort: TableSort | undefined,
  ): readonly Item[] {
    const compare = columns.find(({ key }) => key === sort?.column)?.compare;
    if (!compare) return rows;
    const former = compare === this.#compare ? this.#sorted : [];
    this.#compare = compare;
    this.#sorted = inFormerOrder(rows, former).toSorted(compare);
    return sort!.isDescending ? this.#sorted.toReversed() : this.#sorted;
  }
}

/** New ones stand last. What is nearly in order is sorted quickly. */
function inFormerOrder<Item extends Row>(rows: readonly Item[], former: readonly Item[]): readonly Item[] {
  const left = new Map(rows.map((row) => [row.key, row]));
  const known = former.flatMap(({ key }) => {
    const row = left.get(key);
    left.delete(key);
    return row ?? [];
  });
  return [...known, ...left.values()];
}

/** What a click on a column's head makes of the order: up, then down, then as it was. */
export function nextSort(
  { key, staysSorted = false }: SortableColumn<never>,
  sort: TableSort | undefined,
): TableSort | undefined {
  if (sort?.column !== key) return { column: key, isDescending: false };
  return sort.isDescending && !staysSorted ? undefined : { column: key, isDescending: !sort.isDescending };
}
