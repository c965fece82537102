import { Lexer, type Token, type TokensList } from "marked";

/** Within so much text marks find each other. */
const longestRun = 8000;

/** For each mark the text behind it may be searched for its end: so many characters in all are read in a moment. */
const mostSteps = 200_000;

/** Code in its fences, where marks mean nothing, as part of a rule whose first group it has. */
export const fencedCode = /(`{3,}|~{3,})[^]*?(?:\n {0,3}\1|(?![^]))/.source;

/** Code, or a line that begins more lists and quotes within each other than anybody could follow. */
const codeOrDeepLine = new RegExp(
  `^ {0,3}${fencedCode}|^[ \\t]*(?:>[ \\t]?|(?:[-+*]|\\d{1,9}[.)])[ \\t]+){20}.*\\n?`,
  "gm",
);

/**
 * Reads texts of any length in a time that grows with them: the marks in a very long paragraph, and those in one that has
 * more of them than anybody would write, are paired piece by piece.
 */
export class ChatLexer extends Lexer {
  override lex(source: string): TokensList {
    let start = 0;
    for (const { 0: text, 1: fence, index } of source.matchAll(codeOrDeepLine)) {
      if (fence) continue;
      super.lex(source.slice(start, index));
      this.tokens.push({ type: "text", raw: text, text });
      start = index + text.length;
    }
    return super.lex(source.slice(start));
  }

  override inlineTokens(source: string, tokens: Token[] = []): Token[] {
    let start = 0;
    while (start < source.length) {
      const run = firstRun(source.slice(start, start + longestRun + longestUnit));
      super.inlineTokens(run, tokens);
      start += run.length;
    }
    return tokens;
  }
}

/** Formulas, code and links: they can hold spaces, and mean nothing in halves. */
const unit = /\$[^$\n]+\$|\\\((?:[^\\\n]|\\[^()\n])+\\\)|`[^`\n]+`|\[[^[\]\n]+\]\([^()\n]+\)/g;

const longestUnit = 1000;

/** Ends with a line, or at least with a word. */
function firstRun(text: string): string {
  let run = text.slice(0, longestRun);
  while (run.length * countMarks(run) > mostSteps) run = run.slice(0, Math.ceil(run.length / 2));
  if (run.length === text.length) return text;
  const end = run.lastIndexOf("\n") + 1 || run.lastIndexOf(" ") + 1 || run.length;
  const cut = [...text.slice(0, end + longestUnit).matchAll(unit)].find(
    ({ 0: { length }, index }) => index < end && index + length > end,
  );
  return text.slice(0, cut?.index || end);
}

const countMarks = (text: string) => text.match(/[*_~]{1,3}/g)?.length ?? 0;
