/*
 * Puts the table of a CSV path inside LoadOnClick, and yields undefined for data that isn't a
 * text.
 */
import { freshAddress } from "#/pages/client/fresh-address";
import { LoadOnClick } from "../load-on-click";
import type { PreviewKind } from "../preview-kind";
import { readCsvByAddress } from "./csv-file";
import { CsvTable } from "./csv-table";

/** A CSV file that is read by its path. */
export const csvPreview: PreviewKind = (path, { readCsv = readCsvByAddress, firstShown }) => {
  if (typeof path !== "string") return undefined;
  // The key is the bare path, so another file begins with state of its own, at page 1.
  const view = (
    <LoadOnClick key={path} address={path} isPicture={false} isFromText={false}>
      <CsvTable path={freshAddress(path, firstShown)} read={readCsv} />
    </LoadOnClick>
  );
  return { view };
};
