import { Lexer, type Token, type TokensList } from "marked";
import { looseFormula } from "./formulas/formula-syntax";

/** Within so much text marks find each other. */
const longestRun = 8000;

/** For each mark the text behind it may be searched for its end: so many characters in all are read in a moment. */
const mostSteps = 200_000;

/** Each is also held against all behind it. That takes longer than reading: so many times for a character at most. */
const mostPairs = 10;

/** They never take long. */
const fewMarks = 40;

const emphasis = /[*_~]{1,3}/g;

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
      const run = firstRun(source.slice(start, start + longestRun), start + longestRun >= source.length);
      super.inlineTokens(run, tokens);
      start += run.length;
    }
    return tokens;
  }
}

/** Ends where no mark is open, or else with a line, or at least with a word. */
function firstRun(text: string, isLast: boolean): string {
  let marks = 0;
  let end = text.length;
  for (const { index } of text.matchAll(emphasis)) {
    marks++;
    const isCheap = marks <= fewMarks || marks ** 2 <= mostPairs * index;
    if (isCheap && marks * index <= mostSteps) continue;
    end = index;
    break;
  }
  if (isLast && end === text.length) return text;
  const run = text.slice(0, end);
  return run.slice(0, lastRest(run) || run.lastIndexOf("\n") + 1 || run.lastIndexOf(" ") + 1 || end);
}

/** Formulas, code and links: marks mean something else in them, and blanks are no end. */
const codeOrLink = /`[^`\n]+`|\[[^[\]\n]+\]\([^()\n]+\)/.source;

const restOrMark = new RegExp(
  `${looseFormula}|${codeOrLink}|([\\s，。]|(?<!^|\\s)[*_~]{1,3}|[*_~]{1,3}(?!\\s)|[$\`])`,
  "g",
);

/** Behind the last blank or comma between marks that all have their ends. One between blanks is none: "2 * 3". */
function lastRest(text: string): number {
  const open = new Set<string>();
  let end = 0;
  for (const { 1: sign, index } of text.matchAll(restOrMark)) {
    if (sign === undefined) continue;
    if (/[\s，。]/.test(sign)) end = open.size > 0 ? end : index + 1;
    else if (!open.delete(sign)) open.add(sign);
  }
  return end;
}
