import type { Token, TokenizerAndRendererExtension } from "marked";
import { literalPattern } from "#/base/literal-pattern";

/** The element that a formula becomes in the markup. Its text is the formula's source. */
export const formulaElement = "x-formula";

/** What is longer is none: nobody could read it. */
const longest = 5000;

export const isDisplayedFormula = ({ type }: Token) => type.endsWith("formula displayed");

/** Finds where formulas stand in a line, roughly and at once, for those who only measure or part a text. */
export const looseFormula = /\$[^$\n]+\$|\\\((?:(?!\\[()])[^\n])+\\\)/.source;

type Place = "displayed" | "in text";

/** Formulas stand between dollars or escaped brackets. Money isn't one: "from $5 to $10". */
export const formulaSyntax: readonly TokenizerAndRendererExtension[] = [
  {
    ...formula("block", "displayed", formulaOfLines),
    start(source) {
      return this.lexer.state.top ? startOfLines(source) : undefined; // elsewhere lines are read one by one
    },
  },
  formula("inline", "displayed", formulaBy(/^(?:\$\$([^$\n]+?)\$\$|\\\[(?!\w+\\\])([^\n]+?)\\\])/)),
  formula(
    "inline",
    "in text",
    // Nor is it one between names between which Chinese stands: "$AAPL上涨，$MSFT下跌"; or before one: "$PATH or A=$HOME".
    formulaBy(
      /^(?:(\\(?:eq)?ref\{[^{}\n]+\})|\$(?![\s$])((?:\\.|[^$\\\n])+?)(?<!\s)\$(?!\d|[A-Z_]{2}|[A-Za-z\\](?<=[、-￯][^$]*\$.))|\\\(([^\n]+?)\\\))/,
    ),
  ),
];

/** These stand in no formula, but in brackets and between sums of money. */
const linkOrElement = /\]\(https?:|<\/[a-z]/i;

interface Found {
  readonly raw: string;
  readonly text: string;
}

function formula(
  level: "block" | "inline",
  place: Place,
  find: (source: string) => Found | undefined,
): TokenizerAndRendererExtension {
  const type = `${level} formula ${place}`;
  return {
    name: type,
    level,
    start(source) {
      // Words end at the other signs anyway. Two blanks before the end of a line break it.
      const index = source.search(/[$\\[<!\n]| {2}\n/);
      return index < 0 ? undefined : index;
    },
    tokenizer(source) {
      const found = find(source.slice(0, longest));
      return found && !linkOrElement.test(found.text) ? { type, ...found } : undefined;
    },
    renderer: ({ text, last = 0 }) =>
      `<${formulaElement} data-place="${place}" data-last="${last}">${escape(text as string)}</${formulaElement}>`,
  };
}

/** Begins what is set in rows, and needs no other marks around it. Its group holds the name that ends it, too. */
export const beginOfRows =
  /\\begin\{((?:align(?:at|ed)?|equation|gather(?:ed)?|split|cases|array|[bBpvV]?matrix)\*?)\}/.source;

/** Where a paragraph ends for a formula. At a blank line it ends anyway, so that nobody need look beyond that. */
function startOfLines(source: string): number | undefined {
  for (const { 0: begin, index } of source.matchAll(/\n(?: {0,3}(?:\$\$|\\\[|\\begin\{)|[ \t]*\n)/g)) {
    if (begin.endsWith("\n") || formulaOfLines(source.slice(index + 1, index + longest))) return index;
  }
  return undefined;
}

/** By a rule of which one group holds the formula. */
function formulaBy(rule: RegExp): (source: string) => Found | undefined {
  return (source) => {
    const [raw, ...groups] = rule.exec(source) ?? [];
    return raw === undefined ? undefined : { raw, text: groups.find((group) => group !== undefined)!.trim() };
  };
}

/** It begins and ends with a line, and no blank line parts it. */
function formulaOfLines(source: string): Found | undefined {
  const [begin, mark, rows] = firstLine.exec(source) ?? [];
  if (!begin) return undefined;
  const end = rows ? endOfRows(rows) : mark === "$$" ? /\$\$[ \t]*(?:\n|$)/g : /\\\][ \t]*(?:\n|$)/g;
  end.lastIndex = begin.length + 1;
  const found = end.exec(source);
  const text = rows ? source.slice(0, end.lastIndex) : source.slice(begin.length, found?.index);
  return found && !/\n\s*\n/.test(text)
    ? { raw: source.slice(0, end.lastIndex), text: text.trim() }
    : undefined;
}

const firstLine = new RegExp(`^ {0,3}(\\$\\$|\\\\\\[|${beginOfRows})`);

const endOfRows = (name: string) => new RegExp(`\\\\end\\{${literalPattern(name)}\\}[ \\t]*(?:\\n|$)`, "g");

export const escape = (text: string) =>
  text.replaceAll("&", "&amp;").replaceAll("<", "&lt;").replaceAll('"', "&quot;");
