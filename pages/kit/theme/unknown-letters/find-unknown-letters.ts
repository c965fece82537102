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
const step = 0x100;
/** From here on, a font has all the letters of a script or none, so that each sixteenth tells. */
const firstOfOldScripts = 0x10000;

/** Signs that a browser obeys and doesn't draw. */
const obeyed = /[\p{Default_Ignorable_Code_Point}\p{Cc}\p{Z}]/u;
/** They are drawn with the letter before them. */
const marks = /\p{M}/gu;

/** The letters for which there is no font, as a style sheet names them. */
export function findUnknownLetters(measure: Measure): string {
  if (measure("a") === measure(nothing)) return ""; // whatever measures here doesn't tell
  const ranges: [from: number, to: number][] = [];

  function search(from: number, to: number): void {
    const codes = Array.from({ length: to - from }, (_, index) => from + index);
    const text = String.fromCodePoint(...codes);
    const isSampled = from >= firstOfOldScripts && codes.length > 16;
    const sample = isSampled ? String.fromCodePoint(...codes.filter((code) => code % 16 === 0)) : text;
    const letters = sample.replace(marks, "");
    const hasNone = () => measure(letters) === measure(letters.replace(/./gsu, nothing));
    if (letters !== "" && !obeyed.test(text) && hasNone()) {
      const last = ranges.at(-1);
      if (last?.[1] === from) last[1] = to;
      else ranges.push([from, to]);
    } else if (codes.length > 1) {
      const middle = (from + to) >> 1;
      search(from, middle);
      search(middle, to);
    }
  }

  for (const [start, end] of stretches) {
    for (let from = start; from < end; from += step) search(from, Math.min(from + step, end));
  }
  return ranges.map(([from, to]) => `U+${from.toString(16)}-${(to - 1).toString(16)}`).join(", ");
}
