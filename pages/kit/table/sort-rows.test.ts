/*
 * Checks that `RowSorter` uses its former order again, by counting how often rows are compared.
 */
import { expect, test } from "vitest";
import { RowSorter } from "./sort-rows";

interface File {
  readonly key: string;
  readonly size: number;
}

test("a row that comes to a long table is put into its place without sorting the others anew", () => {
  let comparisons = 0;
  const compare = (a: File, b: File) => {
    comparisons++;
    return a.size - b.size;
  };
  const columns = [{ key: "size", compare }];
  // 389 and 1000 share no factor, so the sizes are 0 to 999 in mixed order, each once.
  const files = Array.from({ length: 1000 }, (_, index) => ({ key: `${index}`, size: (index * 389) % 1000 }));
  const sorter = new RowSorter<File>();
  const sizes = (rows: readonly File[], isDescending: boolean) =>
    sorter.sort(rows, columns, { column: "size", isDescending }).map(({ size }) => size);
  const inOrder = Array.from(files, (_, index) => index);
  expect(sizes(files, false)).toEqual(inOrder);

  comparisons = 0;
  // Drops the row of size 0 and adds one that belongs in the middle.
  const changed = [...files.slice(1), { key: "new", size: 499.5 }];
  expect(sizes(changed, true)).toEqual([...inOrder.slice(1), 499.5].toSorted((a, b) => b - a));
  // One pass over rows already in order takes about 1000 comparisons; sorting them from a mixed
  // order would take several times as many.
  expect(comparisons).toBeLessThan(1100);
});
