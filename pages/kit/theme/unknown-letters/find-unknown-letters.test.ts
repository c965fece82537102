import { expect, test } from "vitest";
import { findUnknownLetters } from "./find-unknown-letters";

/**
 * Measures as a browser does that has only the letters of `known`, each as wide as its place among them. Behind a letter
 * without a font it looks for no other.
 */
const measureWith = (known: RegExp) => (text: string) => {
  let isLost = false;
  const widths = Array.from(text, (letter) => {
    isLost ||= !known.test(letter);
    return isLost ? 0.5 : letter.codePointAt(0)!;
  });
  return widths.join(" ");
};
const known = /[a-z\u00A0-\u036F\u0391-\u03A9\u0600-\u06FF\u26F7\u{1F004}\u{1F300}-\u{1F5FF}]/u;
const all = { ranges: "U+80-2e7f, U+fb00-1ffff", every: 1 };

test("letters without a font are found, and none that has one", () => {
  const found = findUnknownLetters(measureWith(known), all);
  const ranges = found.split(", ").map(
    (range) =>
      range
        .slice(2)
        .split("-")
        .map((code) => parseInt(code, 16)) as [number, number],
  );
  const isUnknown = (letter: string) => {
    const code = letter.codePointAt(0)!;
    return ranges.some(([from, to]) => code >= from && code <= to);
  };
  expect(Array.from("ασกक𓀀\u{1FA70}").filter((letter) => !isUnknown(letter))).toEqual([]);
  // Signs that are only obeyed need no font, and emoji would fall apart without them.
  expect(Array.from("aéΑب⛷🀄🌍汉한\u200D\uFE0F\u2066").filter(isUnknown)).toEqual([]);

  // A look at some of them tells whether all are still unknown.
  const again = { ranges: found, every: 32 };
  expect(findUnknownLetters(measureWith(known), again)).toBe(found);
  const withRunes = new RegExp(`${known.source}|[\\u16A0-\\u16FF]`, "u");
  expect(findUnknownLetters(measureWith(withRunes), again)).not.toBe(found);
});

test("where nothing can be measured, no letter goes for unknown", () => {
  expect(findUnknownLetters(() => "0", all)).toBe("");
});
