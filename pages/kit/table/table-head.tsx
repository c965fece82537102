/*
 * Draws the head row of a table and turns clicks on it into a new sort. It keeps no sort itself:
 * `nextSort` works out the next one from the present one, and the caller stores it and passes it
 * back in. The widths come from `columnsStyle`, as they do for the rows, which keeps titles and
 * cells in line.
 */
import clsx from "clsx";
import { type Column, columnsStyle } from "./column";
import { nextSort, type TableSort } from "./sort-rows";
import styles from "./table.module.css";

interface TableHeadProps<Item> {
  readonly columns: readonly Column<Item>[];
  readonly sort: TableSort | undefined;
  /**
   * Gets undefined when a click ends the sorting.
   */
  readonly onSort: (sort: TableSort | undefined) => void;
}

/** The titles of the columns. A click on one sorts by it. */
export function TableHead<Item>({ columns, sort, onSort }: TableHeadProps<Item>) {
  // Also computed without a sort, but only the column whose key matches gets it as `aria-sort`.
  const order = sort?.isDescending ? "descending" : "ascending";
  return (
    <div role="row" className={styles.head} style={columnsStyle(columns)}>
      {columns.map((column) => (
        <div
          key={column.key}
          role="columnheader"
          className={clsx(styles.cell, column.compare && styles.sortable)}
          data-secondary={column.isSecondary || undefined}
          aria-sort={sort?.column === column.key ? order : undefined}
        >
          {column.compare ? (
            <button type="button" onClick={() => onSort(nextSort(column, sort))}>
              <span>{column.title}</span>
              <i className="i-hugeicons:arrow-up-01" aria-hidden />
            </button>
          ) : (
            column.title
          )}
        </div>
      ))}
    </div>
  );
}
