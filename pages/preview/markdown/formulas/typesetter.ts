import katex from "katex";
import "katex/dist/katex.min.css";
import { elementsIn } from "./formula-crowd";

/** Beyond these a formula would hold the page up, and nobody could read it. */
const limits = {
  elements: 9000,
  row: 500,
  expansions: 1000,
  signsByOwnMacros: 300,
};

/** One that takes more is set plainly, as among many others. */
const mostElementsInDetail = 5000;

/** Who copies a formula gets its label along. */
const ignored = { tokens: [], numArgs: 1 };

/** What reads a formula, as far as its macros may know it. */
interface Reader {
  /** Puts what a macro stands for in its place, and tells how many signs that were. */
  expandOnce(expandableOnly?: boolean): number | false;
}

interface Macro {
  readonly tokens: readonly object[];
  /** Only what gives a command another name says this. */
  readonly unexpandable?: boolean;
}

/** A formula's own macros may hold any text, and others may repeat that: some hundred letters become millions. */
function countedMacros(): Record<string, object | string> {
  let isCounted = false;
  const counted = (name: string, macro: Macro) => (reader: Reader) => {
    if (macro.tokens.length > limits.signsByOwnMacros) throw tooMuch();
    if (isCounted) return macro;
    isCounted = true;
    countSigns(reader);
    return name; // to be read again, and counted
  };
  return new Proxy<Record<string, object | string>>(
    { "\\label": ignored },
    {
      set(macros, name: string, macro: Macro | string | ((reader: Reader) => unknown)) {
        const isOwn = typeof macro === "object" && macro.unexpandable === undefined;
        macros[name] = isOwn ? counted(name, macro) : macro;
        return true;
      },
    },
  );
}

const tooMuch = () => new RangeError("The formula's macros stand for too much.");

/** From here on each sign counts that takes the place of a macro. */
function countSigns(reader: Reader): void {
  const expandOnce = reader.expandOnce.bind(reader);
  let left = limits.signsByOwnMacros;
  reader.expandOnce = (expandableOnly) => {
    const signs = expandOnce(expandableOnly);
    left -= signs || 0;
    if (left < 0) throw tooMuch();
    return signs;
  };
}

/**
 * A formula as markup, or nothing when it is too large or makes no sense. What could load or run something stays text. Among
 * many others the browser sets it by its own rules: it looks a little plainer, and takes a fifth of the elements.
 */
export function typeset(source: string, displayMode: boolean, isAmongMany = false): string | undefined {
  const elements = elementsIn(source);
  const longestRow = Math.max(...source.split("\\\\").map((row) => row.length));
  if (elements > limits.elements || longestRow > limits.row) return undefined;
  try {
    return katex.renderToString(source, {
      displayMode,
      output: isAmongMany || elements > mostElementsInDetail ? "mathml" : "htmlAndMathml",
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
