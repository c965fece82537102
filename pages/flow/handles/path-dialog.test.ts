/*
 * Checks which file filters a dialog gets from a handle's options, that their number stays
 * bounded, and how paths are shortened.
 */
import { expect, test } from "vitest";
import { dialogFilters, shortPath } from "./path-dialog";

const all = { name: "All Files", extensions: ["*"] };
const pictures = { name: "Pictures", extensions: ["png"] };

test.each([
  [{}, [all]],
  [{ filters: [pictures, { name: "x" }, { name: "y", extensions: [7] }] }, [all, pictures]],
  [{ filters: [pictures], excludeAll: true }, [pictures]],
  [{ excludeAll: true }, undefined],
])("with %j a dialog offers %j", (options, filters) => {
  expect(dialogFilters({ "ui:options": options })).toEqual(filters);
});

test("a dialog offers some hundred endings of files, however many a package names", () => {
  const extensions = Array.from({ length: 10_000 }, (_, index) => `${index}`);
  const filters = extensions.map((name) => ({ name, extensions }));
  // Unbounded, 10,000 filters of 10,000 endings each would make 100 million.
  const offered = dialogFilters({ "ui:options": { filters } })!;
  expect(offered.length).toBeLessThan(200);
  expect(offered.flatMap((filter) => filter.extensions).length).toBeLessThan(1000);
});

test("a long path goes by its last name", () => {
  // Splitting "/a" gives an empty name and "a", two in all, so it stays whole; "/a/b" gives three
  // and is cut.
  expect(["/a", "a/b", "/a/b", "a"].map(shortPath)).toEqual(["/a", "a/b", "b", "a"]);
});
