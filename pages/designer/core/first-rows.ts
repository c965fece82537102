/** So many rows of a list are drawn at first: what others send may have thousands. */
export const firstRowCount = 100;

/** People who add something at the end see it there. */
export const lastRowCount = 10;

/** The first rows of a long list and its last ones, with as many of the others as are needed. */
export function firstRows<Row>(
  rows: readonly Row[],
  isNeeded: (row: Row) => boolean = () => false,
  count = firstRowCount,
): readonly Row[] {
  const end = rows.length - lastRowCount;
  if (end <= count) return rows;
  const needed = rows.slice(count, end).filter(isNeeded).slice(0, firstRowCount);
  return [...rows.slice(0, count), ...needed, ...rows.slice(end)];
}
