/*
 * Checks rows, quotes, line ends and the choice of separator.
 */
import { expect, test } from "vitest";
import { parseCsv } from "./parse-csv";

// In the Sales text, semicolons stand once in three lines and unquoted commas in one, so the
// semicolon parts the fields.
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
  [
    'Sales\n\nCity;Price\nBerlin;3,50\n"Rome, Milan";4',
    [["Sales"], ["City", "Price"], ["Berlin", "3,50"], ["Rome, Milan", "4"]],
  ],
  [
    "a\tb, c\n1;2\t3",
    [
      ["a", "b, c"],
      ["1;2", "3"],
    ],
  ],
  ["", []],
])("%j", (text, rows) => expect(parseCsv(text)).toEqual(rows));
