/*
 * Compares `newValue` with the yaml library on 10,000 random values, made from signs and words
 * that often need quotes. The seed is fixed, so a failure comes back on each run.
 */
import { expect, test } from "vitest";
import { Document, Scalar } from "yaml";
import { seededRandom } from "#/base/seeded-random";
import { newValue } from "./yaml-new-text";

const parts = [
  ..."a1.-+~?[]{},&*!|>%@`#:'\"=\\/…汉é".split(""),
  ...[
    "b c",
    " ",
    "  ",
    ": ",
    " #",
    "true",
    "null",
    "no",
    "On",
    "y",
    "12:30",
    "1_0",
    "2026-01-03",
    "---",
    "...",
    "0x",
    "\t",
    "\u00a0",
    "\u200b",
    "😀",
  ],
];

test("what is written by a shorter way reads as the library writes it", () => {
  const random = seededRandom(7);
  const part = () => parts[Math.floor(random() * parts.length)]!;
  const wrong = Array.from({ length: 10_000 }, (_, index) => {
    const text = Array.from({ length: 1 + (index % 4) }, part).join("");
    // Every ninth value is a number, of up to about 38 digits or tiny. Texts are trimmed, and "a"
    // replaces one that would be empty.
    const value = index % 9 === 0 ? (random() - 0.5) * 10 ** (index % 40) : text.trim() || "a";
    const own = new Document({ k: value }, { compat: "yaml-1.1" }).toString({ lineWidth: 0 });
    return `k: ${newValue(new Scalar(value), 2)}\n` === own ? [] : [value];
  });
  expect(wrong.flat()).toEqual([]);
});
