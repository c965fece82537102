import { isRecord } from "#/base/is-record";
import { listOf } from "#/base/read-fields";
import { parseNumberOption } from "#/base/read-options";
import type { PreviewKind } from "../preview-kind";
import { csvPreview } from "./csv-preview";
import { DataTable } from "./data-table";

/** The first rows are enough to see what a table holds. */
const mostRows = 50;

/** A table that comes with its rows, or with the first of them. A text is the path of a CSV file. */
export const tablePreview: PreviewKind = (data, place) => {
  if (typeof data === "string") return csvPreview(data, place);
  if (!isRecord(data) || !Array.isArray(data["columns"]) || !Array.isArray(data["rows"])) return undefined;
  const { columns, rows, row_count: rowCount } = data;
  return {
    view: (
      <DataTable
        columns={columns}
        rows={rows.slice(0, mostRows).map(listOf)}
        rowCount={parseNumberOption(rowCount).unwrapOr() || rows.length}
      />
    ),
  };
};
