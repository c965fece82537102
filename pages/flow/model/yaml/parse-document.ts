import { Composer, type CST, Document, type ErrorCode, Lexer, Parser, YAMLParseError } from "yaml";
import { TooLongError } from "./too-long-error";

const options = {
  uniqueKeys: false, // otherwise the parser compares each key of a map with all others
  prettyErrors: false,
  resolveKnownTags: false, // flows hold plain data: tags for dates, bytes and pairs stay in the file, and mean nothing here
};

/** So many words and signs take about a hundredth of a second. */
const sliceLength = 5000;

/** Lists and maps that nest deeper exhaust the stack, which can end the whole page. */
const mostLevels = 1000;
/** Within brackets. They are written as blocks, where each level makes all lines longer. */
const mostInlineLevels = 100;

/** People are told of the first. To note thousands would take longer than all the rest. */
const mostMistakes = 100;

/** Of a longer text with mistakes nothing can be read, since that is done in one go. */
const mostShown = 50_000;

/**
 * Parses a text, and stops now and then for whoever does it by and by. What is full of mistakes fails at once; a text with
 * a few gives what can be read of it.
 */
export function* parseDocument(text: string): Generator<void, Document> {
  const parser = new Parser();
  const tokens: CST.Token[] = [];
  let [count, mistakes] = [0, 0];
  for (const lexeme of new Lexer().lex(text)) {
    for (const token of parser.next(lexeme)) {
      tokens.push(token);
      if (token.type === "error") mistakes++;
    }
    if (mistakes > mostMistakes) break;
    const isInline = parser.stack.at(-1)?.type === "flow-collection";
    if (parser.stack.length > (isInline ? mostInlineLevels : mostLevels)) throw new TooLongError();
    if (++count % sliceLength === 0) yield;
  }
  tokens.push(...parser.end());
  const isReadable = mistakes === 0 || count < mostShown;
  const document = compose(isReadable ? tokens : tokens.filter(({ type }) => type === "error"), text);
  const mistake = document.errors.find(isMistake);
  if (mistake) document.errors = [withPlace(mistake, text)];
  return document;
}

/** Texts like %known% stand without quotes in many files, and can be read. */
export const isMistake = ({ code }: Pick<YAMLParseError, "code">): boolean => code !== "BAD_SCALAR_START";

type NoteMistake = (source: unknown, code: ErrorCode, message: string, isWarning?: boolean) => void;

/** Has nothing but mistakes where there are too many. */
function compose(tokens: readonly CST.Token[], { length }: string): Document {
  const { stackTraceLimit } = Error;
  const composer = new Composer(options);
  const note = composer["onError"] as NoteMistake;
  let mistakes = 0;
  composer["onError"] = ((source, code, message, isWarning) => {
    note(source, code, message, isWarning);
    if (!isWarning && isMistake({ code })) mistakes++;
    if (mistakes > mostMistakes) throw new TooLongError();
  }) satisfies NoteMistake;
  try {
    Error.stackTraceLimit = 0; // of thousands of texts without quotes
    const [document, next] = composer.compose(tokens, true, length);
    if (next)
      document!.errors.push(
        new YAMLParseError([next.range[0], next.range[1]], "MULTIPLE_DOCS", "Another document begins"),
      );
    return document!;
  } catch (error) {
    if (mistakes <= mostMistakes) throw error;
    const [document] = composer.end(true, length);
    return document!;
  } finally {
    Error.stackTraceLimit = stackTraceLimit;
  }
}

/** Letters of a line that one sees before and behind a mistake. */
const shownLetters = 40;

function withPlace({ code, pos, message }: YAMLParseError, text: string): YAMLParseError {
  const [offset] = pos;
  const lines = text.slice(0, offset).split("\n");
  const before = lines.at(-1)!;
  const after = /.*/.exec(text.slice(offset, offset + shownLetters))![0];
  const shown = before.length > shownLetters ? `…${before.slice(-shownLetters)}` : before;
  const place = `line ${lines.length}, column ${before.length + 1}`;
  const pointer = `${" ".repeat(shown.length)}^`;
  return new YAMLParseError(pos, code, `${message} at ${place}:\n\n${shown}${after}\n${pointer}\n`);
}

/** A document that holds nothing but a mistake. */
export function brokenBy(error: unknown): Document {
  const broken = new Document();
  broken.errors.push(error as (typeof broken.errors)[number]);
  return broken;
}
