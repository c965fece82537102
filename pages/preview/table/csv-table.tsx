/*
 * Shows one page of a CSV file at a time and lets the reader turn pages or try again. An effect
 * calls the given read function whenever path, page or tries changes, and the outcome moves the
 * reading state on. The rows are held apart from that state, so the table stays in place while
 * another page is read or has failed.
 */
import { useEffect, useState } from "react";
import { FileTooLongError } from "#/base/saved-media/transfer";
import { Button } from "#/pages/kit/button";
import { IconButton } from "#/pages/kit/icon-button";
import { Note } from "#/pages/kit/note";
import { useTranslate } from "#/pages/kit/use-translate";
import type { ReadCsv } from "./csv-file";
import { type CsvPage, csvPageSize } from "./csv-page";
import { DataTable } from "./data-table";
import styles from "./csv-table.module.css";

interface CsvTableProps {
  readonly path: string;
  readonly read: ReadCsv;
}

/** Says that it reads only when that takes long. */
const longMs = 1000;

/** A CSV file, page by page. The rows stay until others have come. */
export function CsvTable({ path, read }: CsvTableProps) {
  const t = useTranslate();
  const [page, setPage] = useState(1);
  // Counts up only to run the effect again for the same path and page.
  const [tries, setTries] = useState(1);
  const [shown, setShown] = useState<CsvPage>();
  const [reading, setReading] = useState<"begun" | "long" | "failed" | "too long" | "done">("begun");

  useEffect(() => {
    // Turns false once the effect is cleaned up, so a late answer for an earlier page can't
    // replace the rows of the current one.
    let isWanted = true;
    const settle = (outcome: typeof reading) => {
      // Without this, the timer could still set "long" after the answer has come, and the spinner
      // would stay.
      clearTimeout(timer);
      if (isWanted) setReading(outcome);
    };
    const timer = setTimeout(() => setReading("long"), longMs);
    read(path, page).then(
      (answer) => {
        if (isWanted) setShown(answer);
        settle("done");
      },
      (error: unknown) => {
        console.warn("[previews] a CSV file couldn't be read", error);
        settle(error instanceof FileTooLongError ? "too long" : "failed");
      },
    );
    return () => {
      isWanted = false;
      clearTimeout(timer);
    };
  }, [path, read, page, tries]);

  function turnTo(next: number): void {
    // Clears an earlier failure at once, and gives the new page its own second before the spinner
    // shows.
    setReading("begun");
    setPage(next);
  }
  function retry(): void {
    setReading("begun");
    setTries(tries + 1);
  }

  const failure = reading === "failed" && (
    <Note
      tone="warning"
      action={
        <Button small onClick={retry}>
          {t("retry")}
        </Button>
      }
    >
      {t("chat.file-preview.failed")}
    </Note>
  );
  // Trying again is not offered here, and rows that were shown before give way to the note.
  if (reading === "too long") return <Note tone="warning">{t("preview.too-long")}</Note>;
  if (!shown) return failure || <div className={styles.place} aria-busy />;

  // The total leaves out the row of names: 250 rows make 3 pages, and 0 rows make none, which
  // hides the pager.
  const pages = Math.ceil(shown.total / csvPageSize);
  return (
    <>
      <DataTable
        columns={shown.columns}
        rows={shown.rows}
        rowCount={shown.total}
        columnCount={shown.columnCount}
      >
        {reading === "long" && <i className="i-hugeicons:loading-03 is-spinning" aria-hidden />}
        {pages > 1 && (
          <span className={styles.pager}>
            <IconButton
              label={t("preview.table.previous")}
              icon="i-hugeicons:arrow-left-01"
              disabled={page === 1}
              onClick={() => turnTo(page - 1)}
            />
            {page} / {pages}
            <IconButton
              label={t("preview.table.next")}
              icon="i-hugeicons:arrow-right-01"
              disabled={page === pages}
              onClick={() => turnTo(page + 1)}
            />
          </span>
        )}
      </DataTable>
      {failure}
    </>
  );
}
