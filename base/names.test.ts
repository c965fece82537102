/*
 * Pins down how names are made free, shortened, cut out of addresses and put in order. Tables give
 * one call and its result per row. The last two tests have no table: they sort through
 * `nameOrder`, and one also checks `reindent`.
 */
import { expect, test } from "vitest";
import { nextFreeName, nextName } from "./free-name";
import { nameOrder } from "./name-order";
import { reindent } from "./reindent";
import { shortFileName } from "./short-file-name";
import { fileNameAt, joinUrlPath } from "./url-path";

// The highest number counts, not the first gap: beside flow7 comes flow8, and flow7a counts as 7
// too.
test.each([
  ["flow", [], "flow"],
  ["flow", ["flow"], "flow2"],
  ["flow", ["flow", "flow7", "flowers"], "flow8"],
  ["flow", ["flow7a", "other"], "flow8"],
  ["node", ["node", "node#2"], "node2"],
  ["flow", ["flow-3", "flow99999999999999999"], "flow"],
])("the next free name for %s among %j is %s", (base, names, free) => {
  expect(nextFreeName(base, names)).toBe(free);
});

// sum#1 skips the taken sum#2. Of twenty nines only the last fifteen are counted up, which keeps
// the sum exact: 10 ** 15 is taken, so one more follows.
test.each([
  ["sum#0", "sum#1"],
  ["sum#1", "sum#3"],
  ["tea", "tea2"],
  ["a#1.py", "a#2.py"],
  ["9".repeat(20), `${"9".repeat(5)}${10 ** 15 + 1}`],
])("the name after %s is %s", (name, next) => {
  const taken = ["sum#2", `${"9".repeat(5)}${10 ** 15}`];
  expect(nextName(name, (own) => taken.includes(own))).toBe(next);
});

const stem = "a".repeat(60);

// What is shortened comes to 40 letters, dots and ending included: 33 + 3 + 4 for the picture, 37
// + 3 without an ending.
test.each([
  [`https://files.test/${stem}.png?size=1`, `${"a".repeat(33)}....png`],
  ["https://files.test/cat.png?process=image/resize", "cat.png"],
  ["https://files.test/%E7%8C%AB.png", "猫.png"],
  ["/a/100%.txt", "100%.txt"],
  ["/a/folder/", "/a/folder/"],
  [stem, `${"a".repeat(37)}...`],
  [`v1.${stem}`, `v1.${"a".repeat(34)}...`],
])("the short name of %s is %s", (address, name) => {
  expect(shortFileName(address)).toBe(name);
});

test.each([
  ["https://files.test/files/My%20Report.pdf?x=/y", "My Report.pdf"],
  ["https://files.test/100%.pdf#top", "100%.pdf"],
  [String.raw`C:\files\report.pdf`, "report.pdf"],
  ["https://files.test", undefined],
])("the file at %s is called %s", (address, name) => {
  expect(fileNameAt(address)).toBe(name);
});

test.each([
  ["", ["/a", "b"], "/a/b"],
  ["http://x", ["/a", "", "/", "./b/", "c"], "http://x/a/b/c"],
  ["http://x/", ["../a"], "http://x/../a"],
])("joins %s and %j to %s", (base, parts, joined) => {
  expect(joinUrlPath(base, ...parts)).toBe(joined);
});

test("finds the place of a name that piles accents on one letter without putting these in order", () => {
  // Makes 200,001 letters, of which `compareNames` gives the collator the first 100.
  const piled = (accents: string) => `a${accents.repeat(100_000)}`;
  const names = [piled("\u0323\u0301"), piled("\u0301\u0323"), "a"];
  expect(names.toSorted(nameOrder())[0]).toBe("a");
});

test("orders and indents", () => {
  // b and a have places 0 and 1; the rest share place 2, so `compareNames` decides among them.
  expect(["item10", "a", "item2", "c", "b"].toSorted(nameOrder(["b", "a"]))).toEqual([
    "b",
    "a",
    "c",
    "item2",
    "item10",
  ]);
  expect(reindent("a\n\tb\n\t\t c\n", "\t", "  ")).toBe("a\n  b\n     c\n");
});
