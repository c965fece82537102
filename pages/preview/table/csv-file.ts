import { CachedLoader } from "#/base/cached-loader";
import { readTextFile } from "../text-file";
import { parseCsv } from "./parse-csv";

/** Some rows of a CSV file. */
export interface CsvPage {
  readonly columns: readonly unknown[];
  readonly rows: readonly (readonly unknown[])[];
  /** How many rows the file has. */
  readonly total: number;
}

/** Reads a page of a CSV file. The first one is 1. */
export type ReadCsv = (path: string, page: number) => Promise<CsvPage>;

export const csvPageSize = 100;

const files = new CachedLoader(async (address: string) => parseCsv(await readTextFile(address)), {
  capacity: 5,
});

export const readCsvByAddress: ReadCsv = async (address, page) => {
  const [columns = [], ...rows] = await files.get(address);
  return { columns, rows: rows.slice((page - 1) * csvPageSize, page * csvPageSize), total: rows.length };
};
