import { type Document, isCollection, isMap, isPair, type Node } from "yaml";
import { sleep } from "#/base/sleep";
import { newPair, setSurroundings, surroundingsOf } from "./yaml-layout";
import { cutIntoPieces } from "./yaml-pieces";
import {
  brokenBy,
  checkLength,
  fileOf,
  parseAtOnce,
  parsedBefore,
  parseInSteps,
  refuseRepeatedKeysOf,
  setFile,
  TooLongError,
} from "./yaml-text";

/** So many letters are parsed in about a fiftieth of a second. */
const pieceLength = 15_000;
const longestPiece = 4 * pieceLength;
const keptMs = 10_000;

/** Takes care that the page needn't stand still when `parseYaml` gets this text next. */
export async function parseAhead(text: string): Promise<void> {
  if (text.length <= pieceLength * 2 || parsedBefore.has(text)) return;
  parsedBefore.set(text, (await parseInPieces(text, pieceLength)) ?? (await parseWhole(text)));
  setTimeout(() => parsedBefore.delete(text), keptMs);
}

/** What can't be cut, such as a file with mistakes. */
async function parseWhole(text: string): Promise<Document> {
  const steps = parseInSteps(text);
  for (;;) {
    const { done, value } = steps.next();
    if (done) return value;
    await sleep(0);
  }
}

/** Does what `parseYaml` does, a piece at a time. Nothing when the file hangs together in another way than it looks. */
export async function parseInPieces(text: string, length: number): Promise<Document | undefined> {
  try {
    for (const _ of checkLength(text)) await sleep(0);
    const document = await parsePiece(text.replaceAll("\r\n", "\n"), length);
    setFile(document, { text, layout: fileOf(document)!.layout });
    return document;
  } catch (error) {
    return error instanceof TooLongError ? brokenBy(error) : undefined;
  }
}

const inBetween = "Comments stand between two pieces";

async function parsePiece(text: string, length: number): Promise<Document> {
  const isComplete = text.endsWith("\n");
  const { first, further } = cutIntoPieces(isComplete ? text : `${text}\n`, length);
  const lastLevel = further.findIndex((pieces) => pieces.length > 0);
  const document = parseShort(lastLevel < 0 ? text : first);
  const endsInComment = /(?:^|\n)[ \t]*#[^\n]*\n\s*$/.test(first.slice(-1000));
  if (lastLevel >= 0 && (endsInComment || fileOf(document)!.layout.end)) throw new Error(inBetween);
  let holder: Node | undefined;
  let container: unknown = document.contents;
  for (const [level, pieces] of further.entries()) {
    if (!isCollection(container)) throw new Error("No list or map has been cut here");
    for (const [index, piece] of pieces.entries()) {
      await sleep(0);
      const isLast = index === pieces.length - 1;
      const isEnd = isLast && level === lastLevel && !isComplete;
      const part = await parsePiece(isEnd ? piece.slice(0, -1) : piece, length);
      if (!isCollection(part.contents) || isMap(part.contents) !== isMap(container)) {
        throw new Error("Other things follow here");
      }
      container.items.push(...(part.contents.items as never[]));
      const { end } = fileOf(part)!.layout;
      if (end && !isLast) throw new Error(inBetween);
      if (end) addBelow(document, holder, end);
    }
    if (isMap(container) && pieces.length > 0) refuseRepeatedKeysOf(container, document);
    if (document.errors[0]) throw document.errors[0];
    const [entry] = container.items;
    [holder, container] = isPair(entry) ? [entry.key as Node, entry.value] : [entry as Node, entry];
  }
  return document;
}

function parseShort(text: string): Document {
  if (text.length > longestPiece) throw new Error("This hasn't been cut");
  const document = parseAtOnce(text);
  if (document.errors[0]) throw document.errors[0];
  return document;
}

/** Lines that follow a list or map belong to what holds it, or to the end of the file. */
function addBelow(document: Document, holder: Node | undefined, lines: string): void {
  if (holder) {
    const around = surroundingsOf(holder) ?? newPair;
    setSurroundings(holder, { ...around, below: lines + around.below });
  } else {
    const file = fileOf(document)!;
    setFile(document, { ...file, layout: { ...file.layout, end: file.layout.end + lines } });
  }
}
