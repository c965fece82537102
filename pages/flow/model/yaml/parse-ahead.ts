/*
 * Parses long YAML texts bit by bit, with pauses in which the page can do other things, and keeps
 * the documents in `parsedBefore` for `parseYaml`. A text is cut, its first piece becomes the
 * document, and the entries of the further pieces are pushed into the lists and maps that the
 * first one began. Whatever doesn't fit together is thrown as an error and ends the attempt, after
 * which `parseAhead` parses the whole text in steps.
 */
import { type Document, isCollection, isMap, isPair } from "yaml";
import { sleep } from "#/base/sleep";
import { mayHoldAliases, withoutAliases } from "./aliases";
import { giveComments, indentsIn } from "./layout-reader";
import { brokenBy } from "./parse-document";
import { TooLongError } from "./too-long-error";
import { type Draft, surroundingsOf } from "./yaml-layout";
import { cutIntoPieces } from "./yaml-pieces";
import {
  checkLength,
  fileOf,
  parsedBefore,
  parseInSteps,
  parsePart,
  refuseRepeatedKeysOf,
  setFile,
} from "./yaml-text";

/** So many letters are parsed in about a fiftieth of a second. */
const pieceLength = 15_000;
/**
 * A first piece beyond 60,000 letters means that no good place to cut was found, and parsing it
 * would hold up the page.
 */
const longestPiece = 4 * pieceLength;
const keptMs = 10_000;

/** Takes care that the page needn't stand still when `parseYaml` gets these texts next, each as often as it stands here. */
export async function parseAhead(...texts: readonly string[]): Promise<void> {
  const wanted = new Map<string, number>();
  for (const text of texts) {
    const isShort = text.length <= pieceLength * 2 && !mayHoldAliases.test(text);
    if (isShort) continue;
    const count = (wanted.get(text) ?? 0) + 1;
    wanted.set(text, count);
    // One document is kept for each time a text is wanted: for three equal texts and none kept,
    // the counts 1, 2 and 3 meet 0, 1 and 2 documents, so all three are parsed.
    if ((parsedBefore.get(text)?.length ?? 0) >= count) continue;
    const document = (await parseInPieces(text, pieceLength)) ?? (await byAndBy(parseInSteps(text)));
    // The list is read again here, since it may have changed during the wait.
    parsedBefore.set(text, [...(parsedBefore.get(text) ?? []), document]);
    setTimeout(() => parsedBefore.delete(text), keptMs);
  }
}

async function byAndBy<T>(steps: Generator<void, T>): Promise<T> {
  for (;;) {
    const { done, value } = steps.next();
    if (done) return value;
    await sleep(0);
  }
}

/** Does what `parseYaml` does, a piece at a time. Nothing when the file hangs together in another way than it looks. */
export async function parseInPieces(text: string, length: number): Promise<Document | undefined> {
  try {
    await byAndBy(checkLength(text));
    // Asked of the whole text, because an anchor and its alias can lie in different pieces. For
    // the same reason aliases are replaced only once everything is joined.
    const hasAliases = mayHoldAliases.test(text);
    const document = await parsePiece(text, { length, hasAliases });
    const { contents } = document;
    const { layout } = fileOf(document)!;
    const isBlock = isCollection(contents) && !contents.flow;
    // Until now the document knows only the text of its first piece.
    setFile(document, { text, layout: isBlock ? { ...layout, ...indentsIn(contents) } : layout });
    return hasAliases ? await byAndBy(withoutAliases(document)) : document;
  } catch (error) {
    return error instanceof TooLongError ? brokenBy(error) : undefined;
  }
}

interface PieceOptions {
  readonly length: number;
  /** In the whole file. */
  readonly hasAliases: boolean;
}

const inBetween = "Comments stand between two pieces";

async function parsePiece(text: string, options: PieceOptions): Promise<Document> {
  const isComplete = text.endsWith("\n");
  const { first, further } = cutIntoPieces(isComplete ? text : `${text}\n`, options.length);
  // Levels run from the outermost list or map inwards, so the first one with pieces holds the end
  // of the file. It is -1 when nothing was cut off.
  const lastLevel = further.findIndex((pieces) => pieces.length > 0);
  if (first.length > longestPiece) throw new Error("This hasn't been cut");
  const document = parsePart(lastLevel < 0 ? text : first, options.hasAliases);
  if (document.errors[0]) throw document.errors[0];
  /** What holds the list or map, from the innermost on. */
  const holders: Draft[] = [];
  let container: unknown = document.contents;
  for (const [level, pieces] of further.entries()) {
    if (!isCollection(container)) throw new Error("No list or map has been cut here");
    for (const [index, piece] of pieces.entries()) {
      await sleep(0);
      const isLast = index === pieces.length - 1;
      const isEnd = isLast && level === lastLevel;
      // Takes off the line end that was added for cutting. A piece may be long itself, so it is
      // cut in turn.
      const part = await parsePiece(isEnd && !isComplete ? piece.slice(0, -1) : piece, options);
      if (!isCollection(part.contents) || isMap(part.contents) !== isMap(container)) {
        throw new Error("Other things follow here");
      }
      container.items.push(...(part.contents.items as never[]));
      const below = giveComments(fileOf(part)!.layout.end, isLast ? holders : []);
      // Comments left over at the end of a piece have a place only at the end of the file.
      if (below && !isEnd) throw new Error(inBetween);
      if (below) addToEnd(document, below);
    }
    // A key may stand once in each of two pieces, which shows only when they are joined.
    if (isMap(container) && pieces.length > 0) refuseRepeatedKeysOf(container, document);
    if (document.errors[0]) throw document.errors[0];
    const [entry] = container.items;
    const holder = isPair(entry) ? entry.key : entry;
    // Added after the pieces of this level are done, so that they find only what lies around their
    // own list or map, innermost first.
    if (!container.flow) holders.unshift(surroundingsOf(holder) as Draft);
    container = isPair(entry) ? entry.value : entry;
  }
  return document;
}

function addToEnd(document: Document, lines: string): void {
  const file = fileOf(document)!;
  setFile(document, { ...file, layout: { ...file.layout, end: file.layout.end + lines } });
}
