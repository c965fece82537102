import { expect, test } from "vitest";
import { findUnknownLetters } from "./find-unknown-letters";

/** Measures as a browser does that has only the letters of `known`, each as wide as its place among them. */
const measureWith = (known: RegExp) => (text: string) =>
  String(
    Array.from(text).reduce(
      (width, letter) => width + (known.test(letter) ? letter.codePointAt(0)! : 0.5),
      0,
    ),
  );

test("letters without a font are found, and none that has one", () => {
  const known = /[a-z\u00A0-\u036F\u0391-\u03A9\u0600-\u06FF\u{1F300}-\u{1F5FF}]/u;
  const ranges = findUnknownLetters(measureWith(known))
    .split(", ")
    .map(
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
  expect(Array.from("aéΑب🌍汉한\u200D\uFE0F\u2066").filter(isUnknown)).toEqual([]);
});

test("where nothing can be measured, no letter goes for unknown", () => {
  expect(findUnknownLetters(() => "0")).toBe("");
});
