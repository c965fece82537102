/** How wide and high a text comes out, in a word that one can compare. */
export type Measure = (text: string) => string;

/** Letters as a style sheet names them ("U+80-52f, U+2000-2bff"), and how many each that is looked at stands for. */
export interface Stretch {
  readonly ranges: string;
  readonly every: number;
}

/** Stands for what is in no font: a sign that doesn't exist. */
const nothing = "\u0378";

/** Signs that a browser obeys and doesn't draw. */
const obeyed = /[\p{Default_Ignorable_Code_Point}\p{Cc}\p{Z}]/u;
/** They are drawn with the letter before them. */
const mark = /\p{M}/u;

/** The letters of a stretch for which there is no font, as a style sheet names them. */
export function findUnknownLetters(measure: Measure, { ranges, every }: Stretch): string {
  const size = measure(nothing);
  const markedSize = measure(`a${nothing}`);
  if (measure("a") === size) return ""; // whatever measures here doesn't tell
  // Each alone: behind a letter without a font, the browser doesn't look for one for the next.
  const isUnknown = (letter: string) => {
    if (obeyed.test(letter)) return false;
    return mark.test(letter) ? measure(`a${letter}`) === markedSize : measure(letter) === size;
  };
  const found: [from: number, to: number][] = [];
  for (const [, first, last] of ranges.matchAll(/U\+(\w+)-(\w+)/g)) {
    const to = parseInt(last!, 16);
    for (let code = parseInt(first!, 16); code <= to; code += every) {
      if (!isUnknown(String.fromCodePoint(code))) continue;
      const end = Math.min(to, code + every - 1);
      const before = found.at(-1);
      if (before?.[1] === code - 1) before[1] = end;
      else found.push([code, end]);
    }
  }
  return found.map((range) => `U+${range.map((code) => code.toString(16)).join("-")}`).join(", ");
}
