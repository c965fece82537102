import { type ReactNode, useRef } from "react";
import { useTranslate } from "#/pages/kit/use-translate";
import { useWasSeen } from "#/pages/kit/use-was-seen";
import { previewText } from "../preview-text";
import { shownOfTable } from "./csv-page";
import styles from "./data-table.module.css";

/** In a wide table, the rows below these cells are drawn when one comes near. */
const mostCellsAtOnce = 3000;
const rowsAtOnce = 10;

/** There is no room for more, as long as one doesn't point there. */
const longestCell = 500;

interface DataTableProps {
  readonly columns: readonly unknown[];
  readonly rows: readonly (readonly unknown[])[];
  /** How many there are in all. */
  readonly rowCount: number;
  readonly columnCount?: number | undefined;
  /** Follows the count of columns and rows. */
  readonly children?: ReactNode;
}

/** Data in rows and columns, of which the outer ones stay in sight. */
export function DataTable(props: DataTableProps) {
  const { columns, rows, rowCount, columnCount = columns.length, children } = props;
  const t = useTranslate();
  const shown = columns.slice(0, shownOfTable.columns);
  const starts = Array.from(
    { length: Math.ceil(rows.length / rowsAtOnce) },
    (_, index) => index * rowsAtOnce,
  );
  return (
    <div className={styles.place}>
      <figure className={styles.table}>
        <div className={styles.scroller} tabIndex={0}>
          <table>
            <thead>
              <tr>
                {shown.map((column, index) => (
                  <th key={index} {...cellText(column)} />
                ))}
              </tr>
            </thead>
            {starts.map((start) => (
              <Rows
                key={start}
                rows={rows.slice(start, start + rowsAtOnce)}
                columns={shown.length}
                isFarOff={start * shown.length > mostCellsAtOnce}
              />
            ))}
          </table>
        </div>
        <figcaption className={styles.foot}>
          {t("preview.table.footer", { columns: columnCount, rows: rowCount })}
          {columnCount > shown.length && ` · ${t("preview.table.first-columns", { count: shown.length })}`}
          {children}
        </figcaption>
      </figure>
    </div>
  );
}

interface RowsProps {
  readonly rows: DataTableProps["rows"];
  readonly columns: number;
  /** They are drawn when one comes near. */
  readonly isFarOff: boolean;
}

function Rows({ rows, columns, isFarOff }: RowsProps) {
  const place = useRef<HTMLTableSectionElement>(null);
  const wasSeen = useWasSeen(place, isFarOff, "100px");
  return (
    <tbody ref={place}>
      {rows.map((row, position) => (
        <tr key={position}>
          {Array.from({ length: wasSeen ? columns : 1 }, (_, index) => (
            <td key={index} data-type={typeof row[index]} {...cellText(row[index])} />
          ))}
        </tr>
      ))}
    </tbody>
  );
}

/** A longer text may be cut off, and is told where one points. */
function cellText(value: unknown): { readonly children: string; readonly title: string | undefined } {
  const text = previewText(value);
  return {
    children: text.slice(0, longestCell),
    title: text.length > 20 ? text.slice(0, shownOfTable.field) : undefined,
  };
}
