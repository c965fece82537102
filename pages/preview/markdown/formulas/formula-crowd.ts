import { createContext } from "react";
import { looseFormula } from "./formula-syntax";

/** Tells that the text around a formula holds little else. */
export const FormulaCrowdContext = createContext(false);

const formula = new RegExp(looseFormula, "g");
const sign = /\\[a-z]+|[^\s{}]/gi;

/** Letters and numbers take few elements, what is raised or lowered many, and fractions, roots, accents and cells most. */
function elementsOf(written: string): number {
  if (written.length > 1 || written === "&") return 20;
  if (/[_^']/.test(written)) return 10;
  return /[-+=<>$]/.test(written) ? 4 : 2;
}

/** About how many elements a formula takes that is set in detail. */
export const elementsIn = (formula: string) =>
  (formula.match(sign) ?? []).reduce((sum, written) => sum + elementsOf(written), 0);

/** Fewer elements are drawn in good time. */
const fewElements = 5000;

/** So many a letter of the text are, too, however long it is. */
const elementsPerLetter = 2.5;

/** Take the room of two. */
const wideLetters = /[\u2E80-\uFFEF]/g;

/** A line of words has so many letters, and one that is shorter takes as much room. */
const lettersInLine = 80;

/** A formula on its own stands higher, with room around it. */
const lettersInDisplayed = 200;

/**
 * Each formula takes dozens of elements, and the browser styles and lays out at once all that are near the window. A text with
 * words between its formulas never has too many there, nor has a sheet of identities; one whose lines are full has thousands.
 */
export function isFullOfFormulas(text: string): boolean {
  let elements = 0;
  const drawn = text.replace(formula, (source) => {
    elements += elementsIn(source);
    return source.replace(sign, ([first]) => first!).replaceAll(/[\s{}]/g, "");
  });
  if (elements <= fewElements) return false;
  const lines = drawn
    .replace(wideLetters, "ab")
    .split("\n")
    .filter((line) => /\S/.test(line));
  const room = lines.reduce(
    (sum, line) => sum + Math.max(line.length, line.startsWith("$$") ? lettersInDisplayed : lettersInLine),
    0,
  );
  return elements > room * elementsPerLetter;
}
