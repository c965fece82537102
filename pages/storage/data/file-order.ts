/*
 * Comparators for sorting entries, in which a result of 0 passes the decision on to the next
 * criterion, and the names come last.
 */
import { compareNames } from "#/base/name-order";
import type { FileEntry } from "./file-entry";

const newFirst = (a: FileEntry, b: FileEntry) =>
  Number(b.isNewlyCreated ?? false) - Number(a.isNewlyCreated ?? false);

export function compareFileEntries(a: FileEntry, b: FileEntry): number {
  return newFirst(a, b) || compareNames(a.fileName, b.fileName);
}

/**
 * The size counts before newness here: a new folder has size 0 and leads only among the entries of
 * that size.
 */
export function compareFileSizes(a: FileEntry, b: FileEntry): number {
  return (a.fileSize ?? 0) - (b.fileSize ?? 0) || compareFileEntries(a, b);
}

/** The latest one comes first. */
export function compareFileEntriesByDate(a: FileEntry, b: FileEntry): number {
  return newFirst(a, b) || timeOf(b) - timeOf(a) || compareFileEntries(a, b);
}

const timeOf = ({ createAt }: FileEntry) => createAt?.getTime() ?? 0;
