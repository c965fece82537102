/*
 * Checks that equal sizes or times fall back to the names, where "Lake 2" precedes "lake 10".
 */
import { expect, test } from "vitest";
import { fileEntry, folderEntry } from "./file-entry";
import { compareFileEntriesByDate, compareFileSizes } from "./file-order";

test.each([
  ["size", compareFileSizes, ["Lake 2", "lake 10", "b.txt", "a.txt"]],
  ["time", compareFileEntriesByDate, ["b.txt", "a.txt", "Lake 2", "lake 10"]],
])("what has the same %s stands in the order of the names", (_, compare, names) => {
  // Folders have neither size nor time and count as 0: first by size, last by time.
  const files = [
    folderEntry("/lake 10/"),
    folderEntry("/Lake 2/"),
    fileEntry({ path: "/a.txt", size: 2, changedAt: new Date(1) }),
    fileEntry({ path: "/b.txt", size: 1, changedAt: new Date(2) }),
  ];
  expect(files.toSorted(compare).map(({ fileName }) => fileName)).toEqual(names);
});
