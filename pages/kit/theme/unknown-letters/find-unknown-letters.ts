/** How wide and high a text comes out, in a word that one can compare. */
export type Measure = (text: string) => string;

/** Stands for what is in no font: a sign that doesn't exist. */
const nothing = "\u0378";

/** Where to look: not among the letters of Chinese, Japanese and Korean, which are too many, and which every system has. */
const stretches = [
  [0x80, 0x2e80],
  [0xa000, 0xac00],
  [0xfb00, 0x20000],
] as const;
/** Of the old scripts that stand here a font has all letters or none, so that samples tell. */
const oldScripts = { from: 0x10000, to: 0x1d000 };
/** One of so many. */
const sample = 16;

/** Signs that a browser obeys and doesn't draw. */
const obeyed = /[\p{Default_Ignorable_Code_Point}\p{Cc}\p{Z}]/u;
/** They are drawn with the letter before them. */
const mark = /\p{M}/u;

type Range = [from: number, to: number];

/**
 * The letters for which there is no font, as a style sheet names them. That takes seconds, so what was found the last time
 * stays as long as no font has come for it.
 */
export function findUnknownLetters(measure: Measure, last = ""): string {
  const size = measure(nothing);
  const markedSize = measure(`a${nothing}`);
  if (measure("a") === size) return ""; // whatever measures here doesn't tell
  // Each alone: behind a letter without a font, the browser doesn't look for one for the next.
  const isUnknown = (code: number) => {
    const letter = String.fromCodePoint(code);
    if (obeyed.test(letter)) return false;
    return mark.test(letter) ? measure(`a${letter}`) === markedSize : measure(letter) === size;
  };
  if (last && codesIn(last).every((code) => code % sample > 0 || isUnknown(code))) return last;

  const ranges: Range[] = [];
  let isGroupUnknown = false;
  for (const [start, end] of stretches) {
    for (let code = start; code < end; code++) {
      const isOld = code >= oldScripts.from && code < oldScripts.to;
      if (!isOld || code % sample === 0) isGroupUnknown = isUnknown(code);
      if (!isGroupUnknown) continue;
      const before = ranges.at(-1);
      if (before?.[1] === code - 1) before[1] = code;
      else ranges.push([code, code]);
    }
  }
  return ranges.map((range) => `U+${range.map((code) => code.toString(16)).join("-")}`).join(", ");
}

/** Those of the ranges that a style sheet names. */
function codesIn(ranges: string): number[] {
  return Array.from(ranges.matchAll(/U\+(\w+)-(\w+)/g)).flatMap(([, first, last]) => {
    const from = parseInt(first!, 16);
    return Array.from({ length: parseInt(last!, 16) + 1 - from }, (_, index) => from + index);
  });
}
