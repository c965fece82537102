import { createContext } from "react";

/** Tells that the text around a formula holds little else. */
export const FormulaCrowdContext = createContext(false);

/** Fewer letters of formulas are drawn in good time. */
const fewLetters = 1000;

/** A line of words has so many letters, and one that is shorter takes as much room. */
const lettersInLine = 80;

/** A formula on its own stands higher, with room around it. */
const lettersInDisplayed = 200;

/**
 * Each formula takes dozens of elements, and the browser styles and lays out at once all that are near the window. A text with
 * words between its formulas never has too many there, nor has a sheet of identities; one whose lines are full has thousands.
 */
export function isFullOfFormulas(text: string): boolean {
  const letters =
    text.match(/\$[^$\n]+\$|\\\([^\n]+?\\\)/g)?.reduce((sum, { length }) => sum + length, 0) ?? 0;
  if (letters <= fewLetters) return false;
  const room = text
    .match(/.*\S.*/g)!
    .reduce(
      (sum, line) => sum + Math.max(line.length, line.startsWith("$$") ? lettersInDisplayed : lettersInLine),
      0,
    );
  return letters > room / 2;
}
