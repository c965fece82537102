import { freshAddress } from "#/pages/client/fresh-address";
import type { PreviewKind } from "../preview-kind";
import { readCsvByAddress } from "./csv-file";
import { CsvTable } from "./csv-table";

/** A CSV file that is read by its path. */
export const csvPreview: PreviewKind = (path, { readCsv = readCsvByAddress, firstShown }) =>
  typeof path === "string"
    ? { view: <CsvTable key={path} path={freshAddress(path, firstShown)} read={readCsv} /> }
    : undefined;
