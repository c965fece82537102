import { createContext } from "react";

/** Tells the number of the equation that has a label. */
export const EquationNumbers = createContext<(label: string) => string | undefined>(() => undefined);

/** What begins with one of these has a number for each of its rows. */
const numbering = /^\\begin\{(?:equation|align(?:at)?|gather)\}/;

const label = /\\label\{([^{}]+)\}/;
const ownNumber = /\\tag\*?\{([^{}]+)\}/;
const lastEnd = /^\s*\\end\{[^{}]*\}$/;
/** References repeat a number, however long it is. */
const longestNumber = 40;

/** Only a formula that numbers its rows can have a label without a number of its own. */
export const withNumber = (formula: string) =>
  label.test(formula) && !ownNumber.test(formula) && !numbering.test(formula)
    ? String.raw`\begin{equation}${formula}\end{equation}`
    : formula;

/** Counts on from the last number before a formula to that of its last row, and notes which numbers have a label. */
export function numberRows(formula: string, last: number, labelled: Map<string, string>): number {
  const isNumbering = numbering.test(formula);
  for (const row of isNumbering ? rowsOf(formula) : [formula]) {
    const own = ownNumber.exec(row)?.[1];
    if (isNumbering && !own && !/\\no(?:tag|number)\b/.test(row)) last++;
    const name = label.exec(row)?.[1];
    const number = own ?? String(last);
    if (name && number.length <= longestNumber) labelled.set(name, number);
  }
  return last;
}

/** Within brackets and further environments, line ends part no rows. An equation has a single one. */
function rowsOf(formula: string): readonly string[] {
  if (formula.startsWith(String.raw`\begin{equation}`)) return [formula];
  const rows = [""];
  let depth = 0;
  for (const piece of formula.split(/(\\(?:begin|end)\{[^{}]*\}|\\[^]|[{}])/)) {
    if (piece === "{" || piece.startsWith(String.raw`\begin{`)) depth++;
    else if (piece === "}" || piece.startsWith(String.raw`\end{`)) depth--;
    if (piece === String.raw`\\` && depth === 1) rows.push("");
    else rows[rows.length - 1] += piece;
  }
  return rows.filter((row) => !lastEnd.test(row));
}

const reference = /\\(eq)?ref\{([^{}]+)\}/g;

/** Puts the numbers of equations in the place of their labels. */
export const withReferences = (formula: string, numberOf: (label: string) => string | undefined) =>
  formula.replaceAll(reference, (written, bracketed: string | undefined, name: string) => {
    const number = numberOf(name);
    if (number === undefined) return written;
    return bracketed ? `(${number})` : number;
  });

/** A formula that only names an equation. */
export const isReference = (formula: string) => /^\\(?:eq)?ref\{[^{}]+\}$/.test(formula);
