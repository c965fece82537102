import katex from "katex";
import "katex/dist/katex.min.css";

/** Beyond these a formula would hold the page up, and nobody could read it. */
const limits = {
  length: 4000,
  row: 500,
  cells: 1000,
  expansions: 1000,
  signsByOwnMacros: 300,
};

/** Longer rows are wider than any page, and take as many elements as a page of words, as do so many cells. */
const longestRowInDetail = 400;
const mostCellsInDetail = 250;

/** Who copies a formula gets its label along. */
const ignored = { tokens: [], numArgs: 1 };

/** What reads a formula, as far as its macros may know it. */
interface Reader {
  /** Puts what a macro stands for in its place, and tells how many signs that were. */
  expandOnce(expandableOnly?: boolean): number | false;
}

/** A formula's own macros may hold any text, and others may repeat that: some hundred letters become millions. */
function countedMacros(): Record<string, object> {
  let isCounted = false;
  const counted = (name: string, macro: object) => (reader: Reader) => {
    if (isCounted) return macro;
    isCounted = true;
    countSigns(reader);
    return name; // to be read again, and counted
  };
  return new Proxy<Record<string, object>>(
    { "\\label": ignored },
    {
      set(macros, name: string, macro: object) {
        macros[name] = typeof macro === "object" && !isOtherName(macro) ? counted(name, macro) : macro;
        return true;
      },
    },
  );
}

/** What only gives a command another name. */
const isOtherName = (macro: object) => "unexpandable" in macro;

/** From here on each sign counts that takes the place of a macro. */
function countSigns(reader: Reader): void {
  const expandOnce = reader.expandOnce.bind(reader);
  let left = limits.signsByOwnMacros;
  reader.expandOnce = (expandableOnly) => {
    const signs = expandOnce(expandableOnly);
    left -= signs || 0;
    if (left < 0) throw new RangeError("The formula's macros stand for too much.");
    return signs;
  };
}

/**
 * A formula as markup, or nothing when it is too large or makes no sense. What could load or run something stays text. Among
 * many others the browser sets it by its own rules: it looks a little plainer, and takes a fifth of the elements.
 */
export function typeset(source: string, displayMode: boolean, isAmongMany = false): string | undefined {
  const cells = source.match(/&|\\\\/g)?.length ?? 0;
  const longestRow = Math.max(...source.split("\\\\").map((row) => row.length));
  const isPlain = isAmongMany || longestRow > longestRowInDetail || cells > mostCellsInDetail;
  if (source.length > limits.length || cells > limits.cells || longestRow > limits.row) return undefined;
  try {
    return katex.renderToString(source, {
      displayMode,
      output: isPlain ? "mathml" : "htmlAndMathml",
      throwOnError: false,
      errorColor: "currentColor",
      strict: "ignore",
      trust: false,
      macros: countedMacros(),
      maxExpand: limits.expansions,
      maxSize: 20,
    });
  } catch {
    return undefined; // its macros stand for too much, or a mistake is thrown all the same, as where a sign's number is endless
  }
}
