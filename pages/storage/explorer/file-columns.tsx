/*
 * Describes the columns of the file table: for each one its title, width, comparison and the way a
 * cell is drawn. The name cell gets the store because it can turn into an editor, while size and
 * time are plain text.
 */
import type { Column } from "#/pages/kit/table/column";
import { formatFileSize } from "#/pages/preview/files/file-size";
import type { PageTranslate } from "#/texts/page-texts";
import type { FileEntry } from "../data/file-entry";
import { compareFileEntries, compareFileEntriesByDate, compareFileSizes } from "../data/file-order";
import type { ExplorerStore } from "./explorer-store";
import { FileNameCell } from "./file-name-cell";

export function fileColumns(store: ExplorerStore, t: PageTranslate): readonly Column<FileEntry>[] {
  return [
    {
      key: "fileName",
      title: t("storage.file-name"),
      width: "minmax(0, 1fr)",
      compare: compareFileEntries,
      draw: (entry) => <FileNameCell store={store} entry={entry} />,
    },
    {
      key: "fileSize",
      title: t("storage.file-size"),
      width: "100px",
      compare: compareFileSizes,
      // A size of 0 shows the same dash as a missing one.
      draw: ({ fileSize }) => withTitle(fileSize ? formatFileSize(fileSize) : "-"),
    },
    {
      key: "createAt",
      title: t("storage.create-time"),
      width: "170px",
      compare: compareFileEntriesByDate,
      staysSorted: true,
      isSecondary: true,
      draw: ({ createAt }) => withTitle(createAt ? formatFileTime(createAt) : "-"),
    },
  ];
}

/** To be read where the column is too narrow. */
const withTitle = (text: string) => <span title={text}>{text}</span>;

/** "2027/01/13 09:30" */
function formatFileTime(time: Date): string {
  // Months count from 0, hence the 1 that is added. 13 January 2027 gives 2027, 1 and 13, and all
  // but the year are padded, which makes "2027/01/13". The parts are in local time.
  const [year, ...rest] = [time.getFullYear(), time.getMonth() + 1, time.getDate()];
  const date = [year, ...rest.map(twoDigits)].join("/");
  return `${date} ${twoDigits(time.getHours())}:${twoDigits(time.getMinutes())}`;
}

/**
 * Padding only lengthens: 9 becomes "09", 13 stays "13".
 */
const twoDigits = (number: number) => String(number).padStart(2, "0");
