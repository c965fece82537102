import { isPair, type Node } from "yaml";
import type { SourceText } from "./source-text";
import {
  type Draft,
  isFilled,
  type Item,
  newEntry,
  newPair,
  setSurroundings,
  setWrittenText,
} from "./yaml-layout";

const comments = /(?<=^|[\s,[{])#[^\r\n]*/g;

/**
 * Notes how the values in a list or map within brackets stand in the text, and the comments between them. Nothing else
 * is of use, as it becomes a block.
 */
export function readInline(
  source: SourceText,
  { items, range }: { readonly items: readonly unknown[]; readonly range?: Node["range"] },
  outer: Draft,
): void {
  let position = range![0];
  let former = outer;
  const upTo = (node: Node) => {
    const before = source.text.slice(position, node.range![0]);
    position = node.range![1];
    return before;
  };
  for (const item of items as readonly Item[]) {
    const draft: Draft = { ...(isPair(item) ? newPair : newEntry) };
    const holder = isPair(item) ? item.key : item;
    const before = upTo(holder);
    draft.above = takeComments(before, former);
    setSurroundings(holder, draft);
    if (isPair(item)) {
      readKey(source, item.key, before);
      if (item.value) {
        const between = upTo(item.value);
        draft.above += commentLines(between);
        readValue(source, item.value, between, draft);
      }
    } else readValue(source, item, before, draft);
    former = draft;
  }
  former.below = takeComments(source.text.slice(position, range![1]), former);
}

/** In a block, no colon may stand further behind its name. */
const longestName = 1024;

/** One with several lines, or a long one, is written anew. */
function readKey(source: SourceText, key: Node, before: string): void {
  const text = propertiesIn(source, before) + source.text.slice(key.range![0], key.range![1]);
  if (source.accepts(key) && !text.includes("\n") && text.length < longestName) {
    setWrittenText(key, { text, column: 0 });
  }
}

function readValue(source: SourceText, value: Node, before: string, draft: Draft): void {
  const properties = propertiesIn(source, before);
  if (isFilled(value)) {
    draft.mark = `${draft.mark} ${properties}`.trimEnd();
    readInline(source, value, draft);
  } else if (source.accepts(value)) {
    // How far in its further lines begin means nothing, only that they stand further in than the item.
    const text = source.text
      .slice(value.range![0], value.range![1])
      .replaceAll(/\n[ \t]*(?=[^\r\n])/g, "\n  ");
    setWrittenText(value, { text: properties + text, column: 0 });
  }
}

/** The anchor and tag in what stands before a value. */
function propertiesIn(source: SourceText, before: string): string {
  const properties = before.replaceAll(comments, "").match(/[&!][^ \t\r\n]*/g) ?? [];
  return source.withoutAnchor(properties.map((property) => `${property} `).join(""));
}

/** Gives the comment in the same line to the item before it, and answers the lines with the others. */
function takeComments(between: string, former: Draft): string {
  const lineEnd = between.search(/\r?\n|$/);
  const own = commentLines(between.slice(0, lineEnd)).trimEnd();
  if (own) former.behind += ` ${own}`;
  return commentLines(between.slice(lineEnd));
}

/** All comments in it, each in a line of its own. */
export function commentLines(text: string): string {
  return (text.match(comments) ?? []).map((comment) => `${comment}\n`).join("");
}
