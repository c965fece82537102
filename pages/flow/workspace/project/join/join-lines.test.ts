/*
 * Checks how two edits of one short script are joined line by line: what the text becomes, and
 * which passages of the second edit come back as lost. Each case derives both edits from one base,
 * so only the named difference counts.
 */
import { expect, test } from "vitest";
import { joinLines } from "./join-lines";

const base = "import os\n\na = 1\nb = 2\n\nprint(a)\n";
const change = (from: string, to: string) => base.replace(from, to);

test.each([
  ["lines apart", change("os", "re"), change("(a)", "(b)"), "import re\n\na = 1\nb = 2\n\nprint(b)\n", []],
  [
    "neighbours",
    change("a = 1", "a = 3"),
    change("b = 2", "b = 4"),
    change("a = 1\nb = 2", "a = 3\nb = 4"),
    [],
  ],
  [
    "new lines in one place",
    "import re\n" + base,
    "import sys\n" + base,
    "import re\nimport sys\n" + base,
    [],
  ],
  ["new lines, some of them the same", base + "x\ny\n", base + "x\nz\n", base + "x\ny\nz\n", []],
  ["the same line", change("a = 1", "a = 3"), change("a = 1", "a = 4"), change("a = 1", "a = 3"), ["a = 4"]],
  ["one removes it", change("a = 1\n", ""), change("a = 1", "a = 4"), change("a = 1\n", ""), ["a = 4"]],
  [
    "the other removes it",
    change("a = 1", "a = 4"),
    change("a = 1\n", ""),
    change("a = 1", "a = 4"),
    [undefined],
  ],
  [
    "lines of Windows",
    change("a = 1", "a = 3").replaceAll("\n", "\r\n"),
    change("os", "re"),
    change("a = 1", "a = 3").replace("os", "re").replaceAll("\n", "\r\n"),
    [],
  ],
])("two change a text: %s", (_, first, second, text, lost) => {
  expect(joinLines(base, first, second)).toEqual({ text, lost });
});

// An empty base has no lines around which two insertions could both make sense, so the first text
// stays whole and c is lost, unlike two insertions in one place of a filled text.
test("two write a text that was empty: it doesn't become both of them", () => {
  expect(joinLines("", "a\nb\n", "c\n")).toEqual({ text: "a\nb\n", lost: ["c"] });
});

// Spreading that many lines into one call could exceed the limit on arguments, so passages must be
// collected as arrays.
test("texts of more than 100,000 lines are joined", () => {
  const long = "tea\n".repeat(130_000);
  expect(joinLines(long, `a\n${long}`, `${long}b`)).toEqual({ text: `a\n${long}b`, lost: [] });
});
