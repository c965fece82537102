import {
  Document,
  isCollection,
  isPair,
  isScalar,
  type Node,
  parseDocument,
  type Scalar,
  type ScalarTag,
  type Tags,
  visit,
} from "yaml";
import { returnComments } from "./yaml-comments";

const mayHoldAliases = /(?:^|[\s[{,])\*[^\s*]/m;

/** The texts from which documents were parsed. */
const sources = new WeakMap<Document, string>();

/** On a scalar: the text in which its range lies. Clones have it too, and it goes along into other documents. */
const ownSource = Symbol("own source");
type SourcedScalar = Scalar & { [ownSource]?: string };

/**
 * Parses a file so that it can be written again: what nobody has edited comes out as it stood, except that lists and
 * maps written inline become blocks.
 */
export function parseYaml(text: string): Document {
  try {
    const document = parseDocument(text, { customTags: keepScalarsAsWritten });
    sources.set(document, text);
    noteSource(document.contents, text);
    returnComments(document, text);
    if (mayHoldAliases.test(text)) expandAliases(document);
    return document;
  } catch (error) {
    const broken = new Document();
    broken.errors.push(error as (typeof broken.errors)[number]);
    return broken;
  }
}

function noteSource(node: unknown, text: string): void {
  if (isScalar(node)) (node as SourcedScalar)[ownSource] = text;
  else if (isCollection(node)) for (const item of node.items) noteSource(item, text);
  else if (isPair(node)) {
    noteSource(node.key, text);
    noteSource(node.value, text);
  }
}

/** Writes out what aliases stand for: an edit at one place must not reach others, nor leave them without their anchor. */
function expandAliases(document: Document): void {
  // Fails for aliases that would blow up a small text, and for data that holds itself.
  JSON.stringify(document.toJS());
  visit(document, { Alias: (_, alias) => alias.resolve(document)?.clone() as Node | undefined });
  visit(document, { Value: (_, node) => void delete node.anchor });
}

export function writeYaml(document: Document): string {
  const source = sources.get(document) ?? "";
  if (document.contents === null) return source;
  // How the first block below a key at the margin is indented, and so all others. Deeper ones may stand in a text.
  const [, space, dash] = /^[^\s#-].*:[ \t]*(?:#.*)?\n(?:[ \t]*(?:#.*)?\n)*(?:( +)|(- ))/m.exec(source) ?? [];
  const indentSeq = dash === undefined;
  const indent = Math.min(space?.length ?? 2, 8);
  visit(document, { Collection: (_, node) => void (node.flow = node.items.length === 0) });
  // The library sets a blank line before the last comment, whether there was one or not.
  const { comment } = document;
  document.comment = null;
  const body = document.toString({
    nullStr: "",
    lineWidth: 0,
    indentSeq,
    indent,
  });
  document.comment = comment;
  const end = comment ? `${comment.replaceAll(/^(?=.)/gm, "#")}\n` : "";
  return source.includes("\r\n") ? (body + end).replaceAll("\n", "\r\n") : body + end;
}

function keepScalarsAsWritten(tags: Tags): Tags {
  return tags.map((tag) => {
    if (typeof tag === "string" || tag.collection || !tag.default) return tag;
    const stringify: ScalarTag["stringify"] = (item, ctx, onComment, onChompKeep) => {
      const written = textAsWritten(item, ctx.indent.length - ctx.indentStep.length);
      if (written === undefined) return tag.stringify!(quotedWhereNeeded(item), ctx, onComment, onChompKeep);
      if (item.comment) onComment?.();
      return written;
    };
    return tag.stringify ? { ...tag, stringify } : tag;
  });
}

/** The library writes a block that begins with a space as if everything were indented by two. */
function quotedWhereNeeded(item: Scalar): Scalar {
  if (typeof item.value !== "string" || !/^[ \n].*\n/s.test(item.value)) return item;
  const quoted = item.clone() as Scalar;
  quoted.type = "QUOTE_DOUBLE";
  return quoted;
}

/** A scalar with the comment behind it, as it stood in the file; nothing once it has been edited. */
function textAsWritten(item: SourcedScalar, parentIndent: number): string | undefined {
  const source = item[ownSource];
  if (!item.range || source === undefined) return undefined;
  const [start, end, endOfComment] = item.range;
  const text = source
    .slice(start, item.comment ? endOfComment : end)
    .replaceAll("\r\n", "\n")
    .trimEnd();
  // Blocks that tell their own indentation or keep blank lines at their end are the library's to write.
  if (text === "" || /^[|>][-+]*[\d+]/.test(text)) return undefined;
  const [first, ...rest] = text.split("\n");
  const indents = rest.filter((line) => line.trim() !== "").map((line) => line.search(/\S/));
  const missing = Math.max(0, parentIndent + 1 - Math.min(...indents));
  return [first, ...rest.map((line) => (line.trim() && missing ? " ".repeat(missing) + line : line))].join(
    "\n",
  );
}

/** Writes another value into a scalar; its comments stay, and its quotes as far as the value allows. */
export function setScalar(scalar: Scalar, value: unknown): void {
  scalar.value = value;
  // Its place in the text tells whether it still is as written.
  scalar.range = null;
  delete scalar.source;
  delete scalar.format;
  delete scalar.minFractionDigits;
}
