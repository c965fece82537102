/*
 * Checks that a wide table draws its last column from the start, but far fewer cells than it has.
 */
import { expect, test } from "vitest";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { DataTable } from "./data-table";

test("a wide table begins with some columns and the last one", async () => {
  const columns = Array.from({ length: 400 }, (_, index) => `Column ${index}`);
  const row = columns.map(() => "a");
  const { container } = renderInEnglish(
    <DataTable columns={columns} rows={Array(50).fill(row)} rowCount={50} />,
  );
  const heads = [...container.querySelectorAll("th")];
  expect(heads.at(-1)!.textContent).toBe("Column 399");
  // 400 columns in 50 rows exceed 900 cells, so 25 columns and the last begin: 26 heads.
  expect(heads.length).toBeLessThan(100);
  expect(container.querySelectorAll("td").length).toBeLessThan(3000);
});
