import type { PreviewKind } from "../preview-kind";
import { readCsvByAddress } from "./csv-file";
import { CsvTable } from "./csv-table";

/** A CSV file that is read by its path. */
export const csvPreview: PreviewKind = (path, { readCsv = readCsvByAddress }) =>
  typeof path === "string" ? { view: <CsvTable key={path} path={path} read={readCsv} /> } : undefined;
