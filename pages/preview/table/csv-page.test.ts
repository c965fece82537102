/*
 * Checks that a first row shorter than the others is filled with empty names up to the longest
 * row.
 */
import { expect, test } from "vitest";
import { csvPageOf } from "./csv-page";

test("below a title all columns are there", () => {
  const page = csvPageOf([["Sales"], ["City", "Price"], ["Berlin", "3,50"]], 1);
  expect(page).toMatchObject({ columns: ["Sales", ""], total: 2, columnCount: 2 });
  expect(page.rows[1]).toEqual(["Berlin", "3,50"]);
});
