import { createContext } from "react";

/** Tells that the text around a formula holds little else. */
export const FormulaCrowdContext = createContext(false);

/** Fewer letters of formulas are drawn in good time. A sheet of identities has a thousand. */
const fewLetters = 2500;

/** A line of words has so many letters, and one that is shorter takes as much room. */
const lettersInLine = 80;

/**
 * Each formula takes dozens of elements, and the browser styles and lays out at once all that are near the window. A text with
 * words between its formulas never has too many there; one whose lines are full of them has thousands.
 */
export function isFullOfFormulas(text: string): boolean {
  const lengthOf = (pieces: readonly string[], least = 0) =>
    pieces.reduce((sum, { length }) => sum + Math.max(length, least), 0);
  const letters = lengthOf(text.match(/\$[^$\n]+\$|\\\([^\n]+?\\\)/g) ?? []);
  return letters > fewLetters && letters > 0.7 * lengthOf(text.match(/.*\S.*/g) ?? [], lettersInLine);
}
