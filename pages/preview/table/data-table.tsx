import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from "react";
import { drawingWeight } from "#/base/foreign-text/field-weight";
import { useTranslate } from "#/pages/kit/use-translate";
import { useWasSeen } from "#/pages/kit/use-was-seen";
import { previewText } from "../preview-text";
import { shownOfTable } from "./csv-page";
import styles from "./data-table.module.css";

/** In a wide table, the rows below these cells are drawn when one comes near; and in one of long texts, those below so much. */
const mostCellsAtOnce = 900;
const mostWeightAtOnce = 20_000;
const rowsAtOnce = 10;

/** So are the columns beyond these where there are more cells, all but the last one. */
const columnsAtOnce = 25;

/** In letters. There is room for a hundred, as long as one doesn't point there, but people copy texts from tables. */
const longestCell = { usually: 500, inLongRow: 100 };
const mostWeightInRow = 3000;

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
  const [near, setNear] = useState(columnsAtOnce);
  const shown = Math.min(columns.length, shownOfTable.columns);
  const isWhole = shown <= near + 1 || shown * rows.length <= mostCellsAtOnce;
  const drawn = [...Array(isWhole ? shown : near).keys(), ...(isWhole ? [] : [further, shown - 1])];
  const atOnce = countAtOnce(rows, drawn, shown);
  const heads = cellsOf(columns, drawn);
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
                {drawn.map((column, index) =>
                  column === further ? (
                    <FurtherColumns key={`from ${near}`} onNear={() => setNear(near + columnsAtOnce)} />
                  ) : (
                    <th key={column} {...heads[index]} />
                  ),
                )}
              </tr>
            </thead>
            {starts.map((start) => (
              <Rows
                key={start}
                rows={rows.slice(start, start + rowsAtOnce)}
                columns={drawn}
                isFarOff={start >= atOnce}
              />
            ))}
          </table>
        </div>
        <figcaption className={styles.foot}>
          {t("preview.table.footer", { columns: columnCount, rows: rowCount })}
          {columnCount > shown && ` · ${t("preview.table.first-columns", { count: shown })}`}
          {children}
        </figcaption>
      </figure>
    </div>
  );
}

/** Of rows with long texts, or in letters that take long, fewer are drawn at once. */
function countAtOnce(rows: DataTableProps["rows"], columns: readonly number[], cellsInRow: number): number {
  let count = 0;
  let weight = 0;
  while (count < rows.length && count * cellsInRow <= mostCellsAtOnce && weight <= mostWeightAtOnce) {
    for (const { children } of cellsOf(rows[count++]!, columns)) weight += drawingWeight(children);
  }
  return count;
}

/** Stands in the place of columns that aren't drawn yet. */
const further = -1;

function FurtherColumns({ onNear }: { readonly onNear: () => void }) {
  const place = useRef<HTMLTableCellElement>(null);
  const isNear = useWasSeen(place, true, 300);
  const tell = useEffectEvent(onNear);
  useEffect(() => {
    if (isNear) tell();
  }, [isNear]);
  return <td ref={place} />;
}

interface RowsProps {
  readonly rows: DataTableProps["rows"];
  /** The places of those that are drawn. */
  readonly columns: readonly number[];
  /** They are drawn when one comes near. */
  readonly isFarOff: boolean;
}

function Rows({ rows, columns, isFarOff }: RowsProps) {
  const place = useRef<HTMLTableSectionElement>(null);
  const wasSeen = useWasSeen(place, isFarOff, 100);
  const shown = wasSeen ? columns : columns.slice(0, 1);
  const cells = rows.map((row) => cellsOf(row, shown));
  return (
    <tbody ref={place}>
      {rows.map((row, position) => (
        <tr key={position}>
          {shown.map((column, index) => {
            const { children, title } = cells[position]![index]!;
            return (
              <td key={column} data-type={typeof row[column]} title={title}>
                {children}
              </td>
            );
          })}
        </tr>
      ))}
    </tbody>
  );
}

/** A longer text may be cut off, and is told where one points. */
function cellsOf(row: readonly unknown[], columns: readonly number[]) {
  const texts = columns.map((column) => previewText(row[column]));
  const weight = texts.reduce((sum, text) => sum + drawingWeight(text.slice(0, longestCell.usually)), 0);
  const longest = weight > mostWeightInRow ? longestCell.inLongRow : longestCell.usually;
  return texts.map((text) => ({
    children: text.slice(0, longest),
    title: text.length > 20 ? text.slice(0, shownOfTable.field) : undefined,
  }));
}
