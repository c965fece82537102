import type { FileEntry } from "./file-entry";

/** "file2" before "file10", and capitals among small letters. */
const names = new Intl.Collator(undefined, { numeric: true, sensitivity: "base" });

const newFirst = (a: FileEntry, b: FileEntry) =>
  Number(b.isNewlyCreated ?? false) - Number(a.isNewlyCreated ?? false);

export function compareFileEntries(a: FileEntry, b: FileEntry): number {
  return newFirst(a, b) || names.compare(a.fileName, b.fileName) || a.fileName.localeCompare(b.fileName);
}

export function compareFileSizes(a: FileEntry, b: FileEntry): number {
  return (a.fileSize ?? 0) - (b.fileSize ?? 0) || compareFileEntries(a, b);
}

/** The latest one comes first. */
export function compareFileEntriesByDate(a: FileEntry, b: FileEntry): number {
  return newFirst(a, b) || timeOf(b) - timeOf(a) || compareFileEntries(a, b);
}

const timeOf = ({ createAt }: FileEntry) => createAt?.getTime() ?? 0;
