import type { ReactNode } from "react";
import { useTranslate } from "#/pages/kit/use-translate";
import { previewText } from "../preview-text";
import styles from "./data-table.module.css";

/** A file from outside may have many thousands, which would hold the page up. */
const mostColumns = 500;

interface DataTableProps {
  readonly columns: readonly unknown[];
  readonly rows: readonly (readonly unknown[])[];
  /** How many there are in all. */
  readonly rowCount: number;
  /** Follows the count of columns and rows. */
  readonly children?: ReactNode;
}

/** Data in rows and columns, of which the outer ones stay in sight. */
export function DataTable({ columns, rows, rowCount, children }: DataTableProps) {
  const t = useTranslate();
  const shown = columns.slice(0, mostColumns);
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
            <tbody>
              {rows.map((row, position) => (
                <tr key={position}>
                  {shown.map((_, index) => (
                    <td key={index} data-type={typeof row[index]} {...cellText(row[index])} />
                  ))}
                </tr>
              ))}
            </tbody>
          </table>
        </div>
        <figcaption className={styles.foot}>
          {t("preview.table.footer", { columns: columns.length, rows: rowCount })}
          {children}
        </figcaption>
      </figure>
    </div>
  );
}

/** A longer text may be cut off, and is told whole where one points. */
function cellText(value: unknown): { readonly children: string; readonly title: string | undefined } {
  const text = previewText(value);
  return { children: text, title: text.length > 20 ? text : undefined };
}
