// What markdown takes to draw, in letters of plain words.

/** In a formula of many cells each stands between such signs, too. */
export const countFormulaMarks = (text: string) =>
  text.match(text.includes("\\begin{") ? /[\\$&]/g : /[\\$]/g)?.length ?? 0;

/** More than so many letters of an element cost little: tables of pictures with links hold many addresses. */
export const weightOfMarkup = (text: string) =>
  weightOf(text.replaceAll(/(<\/?[a-z][^<>]{14})[^<>]*/gi, "$1"));

/** Formulas make many times as much to draw as other words, items and quotes too, and short lines more than long ones. */
function weightOf(text: string): number {
  const formulas = countFormulaMarks(text);
  const items = text.match(/(?:[-+*>]|\d[.)])\s/g)?.length ?? 0;
  const lines = text.match(/\n/g)?.length ?? 0;
  return text.length + 25 * (formulas + items) + 5 * lines;
}

/** Pictures and diagrams have a place of their own each, with all that one can do there. */
export const weightOfPlace = 600;

export function weightWithPictures(text: string): number {
  const pictures = text.match(/!\[|<img\b/gi)?.length ?? 0;
  return weightOf(text) + weightOfPlace * Math.min(pictures, 50); // the others come when one is near
}

/** Each cell of a table is laid out by itself. */
export const weightWithCells = (text: string) =>
  weightWithPictures(text) + 10 * (text.match(/\|/g)?.length ?? 0);
