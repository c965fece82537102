import { type Document, isCollection, isPair, isSeq, type Node, type YAMLMap, type YAMLSeq } from "yaml";
import { readInline } from "./inline-layout";
import type { SourceText } from "./source-text";
import {
  type Draft,
  type FileLayout,
  isFilled,
  type Item,
  newEntry,
  newFile,
  newPair,
  setSurroundings,
  setWrittenText,
  surroundingsOf,
} from "./yaml-layout";

const upToFields = /^\uFEFF?(?:(?:(?:%[^\n]*|[ \t\r]*(?:#[^\n]*)?)\n)*---[^\n]*\n)?/;

/** Notes on each node of a document how it stands in the text, so that it can be written there again as it is. */
export class LayoutReader {
  readonly #source: SourceText;
  readonly #text: string;
  #position = 0;
  /** The items that hold what is being read, from the outermost on. */
  readonly #open: Draft[] = [];

  constructor(source: SourceText) {
    this.#source = source;
    this.#text = source.text;
  }

  read({ contents }: Document): FileLayout {
    if (!isCollection(contents)) return { ...newFile, start: completeLine(this.#text) };
    if (contents.flow) return this.#readInlineFile(contents);
    const [start] = upToFields.exec(this.#text)!;
    this.#position = start.length;
    this.#readItems(contents.items as Item[], undefined);
    const { column } = this.#open[0]!;
    return { start, end: this.#leave(0, this.#text.length), column, ...indentsIn(contents) };
  }

  #readInlineFile(fields: Parameters<typeof readInline>[1]): FileLayout {
    const outer: Draft = { ...newPair };
    readInline(this.#source, fields, outer);
    const [from, to] = fields.range!;
    const before = completeLine(this.#text.slice(0, from).replace(/(?<![ \t])[ \t]+$/, ""));
    const start = before + completeLine(outer.behind.trimStart()) + outer.below;
    return { ...newFile, start, end: completeLine(this.#text.slice(to).replace(/^[ \t\r]*\n?/, "")) };
  }

  #readItems(items: readonly Item[], parent: Draft | undefined): void {
    const depth = this.#open.length;
    for (const item of items) {
      const start = this.#source.skipBlanks(this.#position);
      const lineStart =
        this.#text.lastIndexOf("\n", start - 1) + 1 || (this.#text.startsWith("\uFEFF") ? 1 : 0);
      const draft: Draft = { ...(isPair(item) ? newPair : newEntry), gap: "", column: start - lineStart };
      if (this.#open.length > depth) draft.above = this.#leave(depth, lineStart);
      else if (parent) this.#enter(parent, draft, start);
      else draft.above = this.#text.slice(this.#position, lineStart);
      this.#open.push(draft);
      if (isPair(item)) {
        this.#readKey(item.key, draft, start);
        this.#readValue(item.value, draft);
      } else {
        this.#position = start + "-".length;
        setSurroundings(item, draft);
        this.#readValue(item, draft);
      }
    }
  }

  #readKey(key: Node, draft: Draft, from: number): void {
    const [start, end] = key.range!;
    const keyEnd = this.#text[end - 1] === "\n" ? end - 1 : end;
    draft.open = this.#source.withoutAnchor(this.#text.slice(from, start));
    setSurroundings(key, draft);
    this.#noteText(key, start, keyEnd, draft.column);
    const colon = this.#source.skipBlanks(keyEnd);
    this.#position = this.#text[colon] === ":" ? colon + 1 : keyEnd;
    draft.mark = this.#text.slice(keyEnd, this.#position);
  }

  #readValue(value: Node | null, draft: Draft): void {
    if (!value) return;
    const from = this.#position;
    const [start, end] = value.range!;
    const afterProperties = this.#skipProperties(value, from);
    const isBlockText = this.#text[start] === "|" || this.#text[start] === ">";
    if (!isFilled(value) && !isBlockText) {
      this.#position = start < end ? end : afterProperties;
      const first = afterProperties > from ? this.#source.skipBlanks(from) : Math.min(start, this.#position);
      draft.gap = this.#text.slice(from, first);
      this.#noteText(value, first, this.#position, draft.column);
      return;
    }
    const properties = this.#text.slice(from, afterProperties);
    if (properties) draft.mark += this.#source.withoutAnchor(properties).trimEnd();
    this.#position = afterProperties;
    if (isFilled(value) && !value.flow) return this.#readItems(value.items as Item[], draft);
    draft.gap = this.#text.slice(afterProperties, start);
    this.#position = end;
    if (isFilled(value)) readInline(this.#source, value, draft);
    else this.#readBlockText(value, draft);
  }

  /** An anchor or tag stands before its value. */
  #skipProperties({ anchor, tag }: Node, from: number): number {
    const next = (property: unknown, at: number) =>
      property === undefined ? at : this.#source.skipWord(this.#source.skipBlanks(at));
    return next(tag, next(anchor, from));
  }

  /** Its comment stands behind its first line. */
  #readBlockText(value: Node, draft: Draft): void {
    const [start, end] = value.range!;
    const headerEnd = this.#source.skipWord(start);
    const lineEnd = this.#text.indexOf("\n", start);
    // Without a last line break it would read otherwise as soon as something follows.
    const isComplete = this.#text[end - 1] === "\n";
    draft.behind = this.#text.slice(headerEnd, lineEnd < 0 ? end : lineEnd);
    if (!isComplete) return;
    this.#position = end - 1;
    const text = this.#text.slice(start, headerEnd) + this.#text.slice(lineEnd, this.#position);
    setWrittenText(value, { text, column: draft.column });
  }

  #noteText(value: Node, start: number, end: number, column: number): void {
    if (!this.#source.accepts(value)) return;
    const text = this.#text.slice(start, end);
    setWrittenText(value, { text: value.anchor ? this.#source.withoutAnchor(text) : text, column });
  }

  /** Divides what stands between an item and the first one in its value. */
  #enter(parent: Draft, first: Draft, start: number): void {
    const between = this.#text.slice(this.#position, start);
    const lineEnd = between.indexOf("\n");
    parent.inner = first.column - parent.column;
    if (lineEnd < 0) parent.gap = between;
    else {
      parent.behind = between.slice(0, lineEnd);
      first.above = between.slice(lineEnd + 1, between.lastIndexOf("\n") + 1);
    }
  }

  /** Gives the items that end here the comments behind and below them, and answers the lines that remain. */
  #leave(depth: number, until: number): string {
    const ended = this.#open.splice(depth);
    const between = completeLine(this.#text.slice(this.#position, until));
    const lineEnd = between.indexOf("\n");
    if (lineEnd < 0) return "";
    ended.at(-1)!.behind += between.slice(0, lineEnd);
    return giveComments(between.slice(lineEnd + 1), ended.toReversed());
  }
}

/** Gives the items that end above these lines, from the innermost on, the comments that stand further in. Answers the rest. */
export function giveComments(lines: string, ended: readonly Draft[]): string {
  if (!lines.includes("#")) return lines;
  let rest = lines;
  let indent = indentOfComment(rest);
  for (const item of ended) {
    // Blank lines are looked through once, not for each of the items that may end here.
    if (indent <= item.column) continue;
    const own = commentsFurtherIn(rest, item.column);
    item.below += own;
    rest = rest.slice(own.length);
    indent = indentOfComment(rest);
  }
  return rest;
}

/** New lists and maps are indented like the first that stand below their keys. */
export function indentsIn({ items }: YAMLMap | YAMLSeq): Pick<FileLayout, "list" | "map"> {
  const found: { list?: number; map?: number } = {};
  const search = (entries: readonly Item[]): boolean =>
    entries.some((item) => {
      const value = isPair(item) ? item.value : item;
      if (isFilled(value) && !value.flow && search(value.items as Item[])) return true;
      if (isPair(item)) found[isSeq(value) ? "list" : "map"] ??= surroundingsOf(item.key)?.inner;
      return found.list !== undefined && found.map !== undefined;
    });
  search(items as Item[]);
  const map = found.map ?? (found.list || 2);
  return { map, list: found.list ?? map };
}

/** Of the first line that isn't blank; nothing where it is no comment. */
function indentOfComment(lines: string): number {
  const [, indent = "", first] = /(?<![^\n])([ \t]*)(\S)/.exec(lines) ?? [];
  return first === "#" ? indent.length : 0;
}

function commentsFurtherIn(lines: string, column: number): string {
  let end = 0;
  for (const { 0: line, 1: indent, 2: first, index } of lines.matchAll(/([ \t]*)(\S?)[^\n]*\n/g)) {
    if (first === "") continue;
    if (first !== "#" || indent!.length <= column) break;
    end = index + line.length;
  }
  return lines.slice(0, end);
}

function completeLine(text: string): string {
  return text === "" || text.endsWith("\n") ? text : `${text}\n`;
}
