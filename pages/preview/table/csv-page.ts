/** Some rows of a CSV file, as much of them as is shown. */
export interface CsvPage {
  readonly columns: readonly unknown[];
  readonly rows: readonly (readonly unknown[])[];
  /** How many rows the file has. */
  readonly total: number;
  /** How many columns it has, where not all are here. */
  readonly columnCount?: number;
}

export const csvPageSize = 100;

/** What a table shows of a file from outside, which may have many thousands of columns, and fields of any length. */
export const shownOfTable = { columns: 500, field: 5000 };

/** The first row names the columns, and the first page is 1. Where a title stands first, other rows are longer. */
export function csvPageOf(table: readonly (readonly string[])[], page: number): CsvPage {
  const shown = (row: readonly string[]) =>
    row.slice(0, shownOfTable.columns).map((field) => field.slice(0, shownOfTable.field));
  const [names = []] = table;
  const columnCount = table.reduce((most, { length }) => Math.max(most, length), 0);
  const start = (page - 1) * csvPageSize + 1;
  return {
    columns: shown([...names, ...Array.from({ length: columnCount - names.length }, () => "")]),
    rows: table.slice(start, start + csvPageSize).map(shown),
    total: Math.max(0, table.length - 1),
    columnCount,
  };
}
