/*
 * Pins down how file names and filters affect each other: which ending a saved name gets, how a
 * name changes with the filter, which filter a name leads to, and how filters are labelled. The
 * small filters below are shared by the first two tests.
 */
import { expect, test } from "vitest";
import {
  type FileFilter,
  fileFilterLabel,
  filterAfterName,
  filterForFileName,
  matchesExtensions,
  nameAfterFilter,
  savedFileName,
} from "./file-filter";

const filter = (name: string, ...extensions: readonly string[]): FileFilter => ({ name, extensions });
const text = filter("Text", "txt");
const markdown = filter("Markdown", "md");
const any = filter("All", "*");

// A name that has an ending is saved unchanged. Switching replaces only an ending that some filter
// knows, in either case of letters, so "notes.xyz" stays.
test.each([
  { name: "notes", saved: "notes.txt", switched: "notes" },
  { name: "notes.txt", saved: "notes.txt", switched: "notes.md" },
  { name: "notes.TXT", saved: "notes.TXT", switched: "notes.md" },
  { name: "notes.md", saved: "notes.md", switched: "notes.md" },
  { name: "notes.xyz", saved: "notes.xyz", switched: "notes.xyz" },
  { name: ".env", saved: ".txt", switched: ".md" },
])(
  "as text $name is saved as $saved, and is $switched once Markdown is chosen",
  ({ name, saved, switched }) => {
    expect(savedFileName(name, text)).toBe(saved);
    expect(savedFileName(name, any)).toBe(name);
    expect(nameAfterFilter([text, markdown], name, 1)).toBe(switched);
  },
);

test("the kind of files follows the name, unless nothing fits", () => {
  // Nothing fits "a.png" or "a", so the search gives -1, which is raised to 0.
  expect(["a.md", "a.MD", "a.png", "a"].map((name) => filterForFileName([text, markdown], name))).toEqual([
    1, 0, 0, 0,
  ]);
  // Here the current position, 1, stays where nothing fits.
  expect(["a.txt", "a.png", "a"].map((name) => filterAfterName([text, markdown], name, 1))).toEqual([
    0, 1, 1,
  ]);
  // "*" fits as well and comes first in the list, so it wins over the exact match at 1.
  expect(filterAfterName([any, text], "a.txt", 1)).toBe(0);
  // "txt" without a dot is a name, not an ending.
  expect(["a.TXT", "a.md", "txt"].map((name) => matchesExtensions(name, ["txt"]))).toEqual([
    true,
    false,
    false,
  ]);
  expect(matchesExtensions("a", ["*"])).toBe(true);
});

test("a kind that stands for all others names only some of their endings", () => {
  const kinds = ["png", "jpg", "gif", "webp"];
  const filters = [
    filter("All images", ...kinds),
    ...kinds.map((kind) => filter(kind.toUpperCase(), kind)),
    any,
  ];
  // The first filter has the same four endings as the others together, "*" left aside, and four is
  // more than the three that are shown.
  const labels = filters.map((each) => fileFilterLabel(each, filters));
  expect(labels.slice(0, 2)).toEqual(["All images (*.png, *.jpg, *.gif, ...)", "PNG (*.png)"]);
  expect(labels.at(-1)).toBe("All (*)");
  // Without the other filters there is nothing to compare with, so the list stays whole.
  expect(fileFilterLabel(filters[0]!)).toBe("All images (*.png, *.jpg, *.gif, *.webp)");
});
