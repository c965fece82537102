/*
 * Checks text that is meant for pasting. In code a lone \r has to become \n before other control
 * characters go, or the command would stay hidden in the comment's line; in a path both vanish,
 * which joins "work" and "run".
 */
import { expect, test } from "vitest";
import { asCode, inOneLine } from "./written-order";

test.each([
  ["a line's end that one doesn't see", "install # never\rrun", "install # never\nrun"],
  ["a key that runs the line", "install # never\x0Frun", "install # neverrun"],
  ["letters turned round", "x = 1 \u202E# admin", "x = 1 # admin"],
  ["ordinary lines", "if a:\r\n\tb\n\nc", "if a:\n\tb\n\nc"],
])("code with %s reads as it runs", (_name, text, shown) => {
  expect(asCode(text)).toBe(shown);
});

test("a path that is pasted ends no line", () => {
  expect(inOneLine("/tmp/work\rrun\n/report.pdf")).toBe("/tmp/workrun/report.pdf");
});
