/*
 * Checks searchOptions against plain options and one group, flattening what comes back to the
 * values alone.
 */
import { expect, test } from "vitest";
import { searchOptions } from "./option-group";

const entries = [
  { value: "string", label: "String" },
  {
    label: "Paths",
    options: [
      { value: "file", label: "File" },
      { value: "dir", label: "Directory" },
    ],
  },
];

// " PATH " fits the heading "Paths" despite case and spaces, so both its options stay, while "dir"
// fits one option only and drops its neighbour.
test.each([
  ["", ["string", "file", "dir"]],
  [" PATH ", ["file", "dir"]],
  ["dir", ["dir"]],
  ["ri", ["string"]],
  ["none", []],
])("a search for %j finds options by their words and groups by theirs", (query, found) => {
  const values = searchOptions(entries, query).flatMap((entry) =>
    "options" in entry ? entry.options : entry,
  );
  expect(values.map(({ value }) => value)).toEqual(found);
});
