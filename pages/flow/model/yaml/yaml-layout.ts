import {
  isCollection,
  isMap,
  isPair,
  isScalar,
  isSeq,
  type Node,
  Pair,
  Scalar,
  YAMLMap,
  YAMLSeq,
} from "yaml";

/** What stands around an entry of a list, or around a key and its value, in the file that holds them. */
export interface Surroundings {
  /** Where it begins in its line. */
  readonly column: number;
  /** The lines above it that speak of it: comments and blank ones. */
  readonly above: string;
  /** What comes before a key, as "? ". */
  readonly open: string;
  /** The dash or colon, with the anchor and tag of a list or map. */
  readonly mark: string;
  /** Between the mark and a value that begins in the same line. */
  readonly gap: string;
  /** How much further in the list or map begins that is its value; nothing for one within brackets. */
  readonly inner: number | undefined;
  /** The rest of its first line, with the comment. */
  readonly behind: string;
  /** The comments below it that stand further in. */
  readonly below: string;
}

/** Surroundings that are being read. */
export type Draft = { -readonly [Key in keyof Surroundings]: Surroundings[Key] };

/** A value as it stands in its file. Its further lines are indented for an item at `column`. */
export interface WrittenText {
  readonly text: string;
  readonly column: number;
}

/** What a file has besides its fields, and how new ones are indented in it. */
export interface FileLayout {
  readonly start: string;
  readonly end: string;
  readonly column: number;
  /** How much further in than its key a list begins, and a map. */
  readonly list: number;
  readonly map: number;
}

/** What a list or map consists of. */
export type Item = Pair<Node, Node | null> | Node;

export const newFile: FileLayout = { start: "", end: "", column: 0, list: 2, map: 2 };
export const newEntry: Surroundings = {
  column: 0,
  above: "",
  open: "",
  mark: "-",
  gap: " ",
  inner: undefined,
  behind: "",
  below: "",
};
export const newPair: Surroundings = { ...newEntry, mark: ":" };

/** On the nodes themselves: so they keep it when they are cloned, or moved into another document. */
const surroundings = Symbol("surroundings");
const writtenText = Symbol("written text");
type LaidOut = { [surroundings]?: Surroundings | undefined; [writtenText]?: WrittenText | undefined };

/** Of an entry, or of a pair's key; nothing for one that no file holds yet. */
export function surroundingsOf(item: unknown): Surroundings | undefined {
  return (item as LaidOut)[surroundings];
}

export function setSurroundings(item: Node, value: Surroundings | undefined): void {
  (item as LaidOut)[surroundings] = value;
}

/** Of how many names a node is a part. */
export function namesAround(node: unknown, path: readonly unknown[]): number {
  return [...path, node].filter((own, index) => {
    const holder = path[index - 1];
    return isPair(holder) && holder.key === own;
  }).length;
}

/** A copy with all that lies within, and with its look. The library's own way takes eight times as long. */
export function copyOf<T>(node: T): T;
export function copyOf(node: unknown): unknown {
  if (isScalar(node)) return Object.assign(new Scalar(undefined), node);
  if (isPair(node)) return new Pair(copyOf(node.key), copyOf(node.value));
  if (isMap(node)) return Object.assign(new YAMLMap(), node, { items: node.items.map(copyOf) });
  if (isSeq(node)) return Object.assign(new YAMLSeq(), node, { items: node.items.map(copyOf) });
  return node;
}

/** Hands the comments above a key on to its neighbour. */
export function passAbove(from: Node, to: Node): void {
  const former = surroundingsOf(from);
  if (!former?.above.includes("#")) return;
  const own = surroundingsOf(to) ?? { ...newPair, column: former.column };
  setSurroundings(to, { ...own, above: former.above + own.above });
}

/** Nothing for what has been edited, for lists and maps with entries, and for what other readers would refuse. */
export function writtenTextOf(value: Node): WrittenText | undefined {
  return (value as LaidOut)[writtenText];
}

export function setWrittenText(value: Node, text: WrittenText | undefined): void {
  (value as LaidOut)[writtenText] = text;
}

/** Whether it is a list or map with something in it. */
export function isFilled(value: unknown): value is YAMLMap | YAMLSeq {
  return isCollection(value) && value.items.length > 0;
}

/** Indents all lines but the first further, or less far. */
export function shifted(text: string, by: number): string {
  if (by === 0 || !text.includes("\n")) return text;
  if (by > 0) return text.replaceAll(/\n(?=[^\r\n])/g, `\n${" ".repeat(by)}`);
  return text.replaceAll(new RegExp(`\n {1,${-by}}`, "g"), "\n");
}
