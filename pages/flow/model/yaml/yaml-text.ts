import {
  type Document,
  isCollection,
  isMap,
  isScalar,
  Lexer,
  type Scalar,
  visit,
  type YAMLMap,
  YAMLParseError,
} from "yaml";
import { mayHoldAliases, withoutAliases } from "./aliases";
import { LayoutReader } from "./layout-reader";
import { brokenBy, isMistake, parseDocument } from "./parse-document";
import { SourceText } from "./source-text";
import { TooLongError } from "./too-long-error";
import { type FileLayout, namesAround, newFile, setWrittenText } from "./yaml-layout";
import { YamlWriter } from "./yaml-writer";

/** So many words and signs take about a second to read. People keep tables of 30,000 rows in a value. */
export const mostTokens = 1_000_000;

interface File {
  readonly text: string;
  readonly layout: FileLayout;
}

const files = new WeakMap<Document, File>();

export function fileOf(document: Document): File | undefined {
  return files.get(document);
}

export function setFile(document: Document, file: File): void {
  files.set(document, file);
}

/** Long files that were parsed before somebody asks for them, by their texts. Several may say the same. */
export const parsedBefore = new Map<string, Document[]>();

/**
 * Parses a file so that it can be written again: what nobody has edited comes out as it stood, except that lists and
 * maps written inline become blocks.
 */
export function parseYaml(text: string): Document {
  const known = parsedBefore.get(text)?.pop(); // whoever gets it may edit it
  return known ?? toEnd(parseInSteps(text));
}

/** What a file says, for those who won't write it again. Fails where it can't be parsed. */
export function readYaml(text: string): unknown {
  const document = toEnd(parseInSteps(text));
  if (document.errors[0]) throw document.errors[0];
  return document.toJS();
}

/** Does what `parseYaml` does by and by. */
export function* parseInSteps(text: string): Generator<void, Document> {
  const hasAliases = mayHoldAliases.test(text);
  const document = yield* parsePartInSteps(text, hasAliases);
  return hasAliases && document.errors.length === 0 ? yield* withoutAliases(document) : document;
}

/** The same for a part of a file in which there are aliases, or none: they stay. */
export const parsePart = (text: string, hasAliases = mayHoldAliases.test(text)): Document =>
  toEnd(parsePartInSteps(text, hasAliases));

function toEnd(steps: Generator<void, Document>): Document {
  for (;;) {
    const { done, value } = steps.next();
    if (done) return value;
  }
}

function* parsePartInSteps(text: string, hasAliases: boolean): Generator<void, Document> {
  try {
    yield* checkLength(text);
    const document = yield* parseDocument(text);
    yield;
    const refused = takeRefusedPlaces(document);
    refuseOddKeys(document);
    if (document.errors.length > 0) return document;
    yield;
    const layout = new LayoutReader(new SourceText(text, refused, hasAliases)).read(document);
    files.set(document, { text, layout });
    return document;
  } catch (error) {
    return brokenBy(error);
  }
}

/** An entry within brackets gets a line of its own when the file is written, with a dash, a line end and blanks. */
const tokensOfComma = 4;

/** Fails for a file that says too much, and stops now and then for whoever does it by and by. Long texts cost nothing. */
export function* checkLength(text: string): Generator<void> {
  if (text.length * 3 < mostTokens) return;
  let [count, slice] = [0, 0];
  for (const lexeme of new Lexer().lex(text)) {
    count += lexeme === "," ? tokensOfComma : 1;
    if (count > mostTokens) throw new TooLongError();
    if (++slice % 50_000 === 0) yield;
  }
}

function refuseOddKeys(document: Document): void {
  visit(document, {
    Collection(place, node, path) {
      if (place === "key" && namesAround(node, path) > mostNamesInNames) throw new TooLongError();
      if (isMap(node)) refuseRepeatedKeysOf(node, document);
    },
  });
}

/**
 * A map can be the name of a field, as in "{{tea}}". Names are written out as text, and so are those within them, again at
 * each level: a few hundred levels take minutes.
 */
const mostNamesInNames = 5;

export function refuseRepeatedKeysOf({ items }: YAMLMap, { errors }: Document): void {
  const keys = new Set<unknown>();
  for (const { key } of items) {
    if (errors.length > 0) return; // one is enough to refuse the file
    const name = isScalar(key) ? key.value : key;
    if (keys.has(name)) {
      errors.push(new YAMLParseError([0, 0], "DUPLICATE_KEY", `Two fields are called "${String(name)}"`));
    }
    keys.add(name);
  }
}

/**
 * Where texts like %known% and @makers/cups stand without quotes. People write them so, and the parser reads them whole,
 * though it counts them as errors.
 */
function takeRefusedPlaces({ errors }: Document): ReadonlySet<number> {
  const refused = errors.some(isMistake) ? [] : errors.splice(0);
  return new Set(refused.map(({ pos }) => pos[0]));
}

export function writeYaml(document: Document): string {
  const { contents, errors } = document;
  if (errors[0]) throw errors[0];
  const { text, layout } = files.get(document) ?? { text: "", layout: newFile };
  if (!isCollection(contents)) return text;
  const written = new YamlWriter(layout).write(contents);
  if (!text.includes("\r\n")) return written.replaceAll("\r\n", "\n");
  return /(?<!\r)\n/.test(text) ? written : written.replaceAll(/\r?\n/g, "\r\n");
}

/** Writes another value into a scalar; its comments stay, and its quotes as far as the value allows. */
export function setScalar(scalar: Scalar, value: unknown): void {
  scalar.value = value;
  setWrittenText(scalar, undefined);
  delete scalar.source;
  delete scalar.format;
  delete scalar.minFractionDigits;
}
