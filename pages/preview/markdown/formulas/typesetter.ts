import katex from "katex";
import "katex/dist/katex.min.css";

/** Beyond these a formula would hold the page up, and nobody could read it. */
const limits = {
  length: 4000,
  row: 500,
  cells: 1000,
  lengthWithMacros: 300,
  expansions: 1000,
  expansionsOfOwn: 50,
};

/** Longer rows are wider than any page, and take as many elements as a page of words, as do so many cells. */
const longestRowInDetail = 400;
const mostCellsInDetail = 250;

const definition = /\\(?:[gex]?def|(?:new|renew|provide)command|(?:future)?let)\b/;

/** Who copies a formula gets its label along. */
const ignored = { tokens: [], numArgs: 1 };

/**
 * A formula as markup, or nothing when it is too large or makes no sense. What could load or run something stays text. Among
 * many others the browser sets it by its own rules: it looks a little plainer, and takes a fifth of the elements.
 */
export function typeset(source: string, displayMode: boolean, isAmongMany = false): string | undefined {
  const hasMacros = definition.test(source);
  const cells = source.match(/&|\\\\/g)?.length ?? 0;
  const longestRow = Math.max(...source.split("\\\\").map((row) => row.length));
  const longest = hasMacros ? limits.lengthWithMacros : limits.length;
  const isPlain = isAmongMany || longestRow > longestRowInDetail || cells > mostCellsInDetail;
  if (source.length > longest || cells > limits.cells || longestRow > limits.row) return undefined;
  try {
    return katex.renderToString(source, {
      displayMode,
      output: isPlain ? "mathml" : "htmlAndMathml",
      throwOnError: false,
      errorColor: "currentColor",
      strict: "ignore",
      trust: false,
      macros: { "\\label": ignored },
      maxExpand: hasMacros ? limits.expansionsOfOwn : limits.expansions,
      maxSize: 20,
    });
  } catch {
    return undefined; // some mistakes are thrown all the same, such as a sign whose number is endless
  }
}
