import { expect, test } from "vitest";
import { parseCsv } from "./parse-csv";

test.each([
  [
    "a,b\n1,2\n",
    [
      ["a", "b"],
      ["1", "2"],
    ],
  ],
  [
    "a,b\r\n1,\r\n\r\n,2",
    [
      ["a", "b"],
      ["1", ""],
      ["", "2"],
    ],
  ],
  ['a\n"x, ""y""\nz"\n', [["a"], ['x, "y"\nz']]],
  ["a,", [["a", ""]]],
  ["", []],
])("%j", (text, rows) => expect(parseCsv(text)).toEqual(rows));
