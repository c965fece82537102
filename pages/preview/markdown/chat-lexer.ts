import { Lexer, type Token, type TokensList } from "marked";

/** Within so much text marks find each other. */
const longestRun = 8000;

/** For each mark the text behind it may be searched for its end: so many characters in all are read in a moment. */
const mostSteps = 200_000;

/** Begins more lists and quotes within each other than anybody could follow. */
const deepLine = /(^[ \t]*(?:>[ \t]?|(?:[-+*]|\d{1,9}[.)])[ \t]+){50}.*(?:\n|$))/m;

/**
 * Reads texts of any length in a time that grows with them: the marks in a very long paragraph, and those in one that has
 * more of them than anybody would write, are paired piece by piece.
 */
export class ChatLexer extends Lexer {
  override lex(source: string): TokensList {
    for (const [index, text] of source.split(deepLine).entries()) {
      if (index % 2 === 0) super.lex(text);
      else this.tokens.push({ type: "text", raw: text, text });
    }
    return this.tokens;
  }

  override inlineTokens(source: string, tokens: Token[] = []): Token[] {
    let start = 0;
    while (start < source.length) {
      const run = firstRun(source.slice(start, start + longestRun), start + longestRun >= source.length);
      super.inlineTokens(run, tokens);
      start += run.length;
    }
    return tokens;
  }
}

/** Ends with a line, or at least with a word. */
function firstRun(text: string, isLast: boolean): string {
  const marks = text.match(/[*_~]{1,3}/g)?.length ?? 0;
  const isCheap = text.length * marks <= mostSteps;
  if (isCheap && isLast) return text;
  const end = text.lastIndexOf("\n") + 1 || text.lastIndexOf(" ") + 1 || text.length;
  return isCheap ? text.slice(0, end) : firstRun(text.slice(0, Math.ceil(text.length / 2)), false);
}
