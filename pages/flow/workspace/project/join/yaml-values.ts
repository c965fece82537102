import { isMap, isScalar, isSeq, type Node } from "yaml";
import { type Lines, readBlock, readKey, shift } from "../../../model/yaml/yaml-lines";
import { parsePart, parseYaml, writeYaml } from "../../../model/yaml/yaml-text";

/** The value that some lines of a file hold. Fails where they can't be parsed. */
export function readValue(lines: Lines): Node | null | undefined {
  const contents = parse(lines.text);
  if (lines.kind === "file") return contents;
  const [entry] = isMap(contents) || isSeq(contents) ? contents.items : [];
  return (lines.kind === "field" ? (entry as { value?: Node } | undefined)?.value : entry) as
    | Node
    | undefined;
}

/** What some lines say, where that is a text. */
export function readText(lines: Lines): string | undefined {
  const plain = readPlainText(lines);
  if (plain !== undefined || readBlock(lines)) return plain;
  const value = readValue(lines);
  return isScalar(value) && typeof value.value === "string" ? value.value : undefined;
}

/** The name of a field whose key has a rare form. */
export function readRareKey({ text }: Lines): string {
  const contents = parse(text);
  const key = isMap(contents) ? contents.items[0]?.key : undefined;
  if (!isScalar(key)) throw new Error("The file has lines that are no field");
  return String(key.value);
}

function parse(text: string): Node | null {
  const { contents, errors } = parsePart(text);
  if (errors[0]) throw errors[0];
  return contents;
}

const plainWords = /^ +((?:\+?[a-z]|_)[\w+#./:-]*(?<!:)(?: \w[\w+#./:-]*(?<!:))*) *\n$/i;

/** What a field or an entry says, if that is surely a text: most are so plain that nobody need parse them. */
export function readPlainText({ text, column, kind }: Lines): string | undefined {
  const start = kind === "field" ? readKey(text, column)?.end : column + 1;
  const words =
    start === undefined || text.length > 200 ? undefined : plainWords.exec(text.slice(start))?.[1];
  return words && !/^(?:true|false|null)$/i.test(words) ? words : undefined;
}

/** The same with each entry of a list or map on lines of its own, where they stood within one. */
export function asBlock(lines: Lines): Lines {
  const text = writeYaml(parseYaml(shift(lines.text, -lines.column)));
  return { ...lines, text: shift(text, lines.column) };
}

/** A text that is the same for all spellings of a value. A number counts with all its digits. */
export function meaningOf(value: unknown): string {
  if (isScalar(value)) {
    if (typeof value.value === "string") return JSON.stringify(value.value);
    return isNothing(value) ? "" : (value.source ?? String(value.value));
  }
  if (isSeq(value)) return `[${value.items.map(meaningOf).join()}]`;
  if (!isMap(value)) return "";
  return `{${value.items.map(({ key, value: own }) => `${meaningOf(key)}:${meaningOf(own)}`).join()}}`;
}

export function isNothing(value: unknown): boolean {
  return !value || (isScalar(value) && value.value === null);
}

/** Somebody may be in the middle of writing a manifest by hand: what can't be parsed there says nothing. */
export function unlessBroken<T>(read: () => T): T | undefined {
  try {
    return read();
  } catch {
    return undefined;
  }
}
