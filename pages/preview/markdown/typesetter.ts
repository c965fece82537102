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

const definition = /\\(?:[gex]?def|(?:new|renew|provide)command|(?:future)?let)\b/;

/** A formula as markup, or nothing when it is too large. What could load or run something stays text. */
export function typeset(source: string, displayMode: boolean): string | undefined {
  const hasMacros = definition.test(source);
  const cells = source.match(/&|\\\\/g)?.length ?? 0;
  const hasLongRow = source.split("\\\\").some((row) => row.length > limits.row);
  const longest = hasMacros ? limits.lengthWithMacros : limits.length;
  if (source.length > longest || cells > limits.cells || hasLongRow) return undefined;
  return katex.renderToString(source, {
    displayMode,
    throwOnError: false,
    errorColor: "currentColor",
    strict: "ignore",
    trust: false,
    maxExpand: hasMacros ? limits.expansionsOfOwn : limits.expansions,
    maxSize: 20,
  });
}
