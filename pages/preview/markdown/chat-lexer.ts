import { Lexer, type Token, type TokensList } from "marked";

/** Within so much text marks find each other. */
const longestRun = 8000;

/** For each mark the text behind it may be searched for its end: so many characters in all are read in a moment. */
const mostSteps = 200_000;

/** Nobody could follow lists and quotes that stand deeper in each other. */
const deepest = 50;

/**
 * Reads texts of any length in a time that grows with them: the marks in a very long paragraph, and those in one that has
 * more of them than anybody would write, are paired piece by piece.
 */
export class ChatLexer extends Lexer {
  #depth = 0;

  override blockTokens(source: string, tokens?: Token[], isClipped?: boolean): Token[];
  override blockTokens(source: string, tokens?: TokensList, isClipped?: boolean): TokensList;
  override blockTokens(source: string, tokens: Token[] = [], isClipped = false): Token[] {
    if (this.#depth === deepest) {
      tokens.push({ type: "text", raw: source, text: source });
      return tokens;
    }
    this.#depth++;
    super.blockTokens(source, tokens, isClipped);
    this.#depth--;
    return tokens;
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
