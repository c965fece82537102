import katex from "katex";
import "katex/dist/katex.min.css";

/** A formula as markup. What could load or run something stays text, and endless macros end. */
export function typeset(source: string, displayMode: boolean): string {
  return katex.renderToString(source, {
    displayMode,
    throwOnError: false,
    errorColor: "currentColor",
    strict: "ignore",
    trust: false,
    maxExpand: 1000,
    maxSize: 20,
  });
}
