import { type Lines, readBlock, readKey } from "./yaml-lines";

/** A text that is read in several goes. */
export interface Pieces {
  /** The beginning, a whole file by itself: of each list or map that is too long it has the first entries. */
  readonly first: string;
  /**
   * The other entries, as files of their own: those of the outermost list or map, then those of the one that its first entry
   * holds, and so on.
   */
  readonly further: readonly string[][];
}

/** Each level is looked through anew. What nests deeper stays in one piece. */
const mostLevels = 100;

/** Cuts a YAML file where the entries of its long lists and maps begin, so that hardly any piece is longer than `length`. */
export function cutIntoPieces(text: string, length: number): Pieces {
  return cut({ above: "", text, column: 0, kind: "file" }, length);
}

function cut(lines: Lines, pieceLength: number, levels = mostLevels): Pieces {
  const { text, column, kind } = lines;
  if (text.length <= pieceLength || levels === 0) return { first: text, further: [] };
  const block = readBlock(lines);
  if (!block)
    return cutInline(
      text,
      kind === "field" ? (readKey(text, column)?.end ?? 0) : column,
      pieceLength,
      levels,
    );
  const [group, ...others] = groups(
    block.entries,
    (entry) => entry.above.length + entry.text.length,
    pieceLength,
    mayPart,
  );
  if (!group) return { first: text, further: [] };
  const join = (entries: readonly Lines[]) => entries.map((entry) => entry.above + entry.text).join("");
  const inner: Pieces =
    group.length > 1 ? { first: join(group), further: [] } : cut(group[0]!, pieceLength, levels - 1);
  const above = group.length > 1 ? "" : group[0]!.above;
  const further = [others.map(join), ...inner.further];
  const last = further.find((pieces) => pieces.length > 0);
  if (last) last.push(last.pop()! + block.below);
  const first = block.head + above + inner.first + (last ? "" : block.below);
  return {
    // The dash of an entry was taken for a blank.
    first: kind === "item" ? `${first.slice(0, column)}-${first.slice(column + 1)}` : first,
    further,
  };
}

/** The same for a list or map within brackets, which begins at or after a place. */
function cutInline(text: string, from: number, pieceLength: number, levels: number): Pieces {
  const start = from + /^(?:[\s-]+|[!&]\S*\s)*/.exec(text.slice(from))![0].length;
  const whole = { first: text, further: [] };
  const close = { "[": "]", "{": "}" }[text[start]!];
  const found = close && text.length > pieceLength && levels > 0 ? inlineEntries(text, start) : undefined;
  if (!found) return whole;
  const [group, ...others] = groups(found.entries, (entry) => entry.length, pieceLength);
  if (!group) return whole;
  const open = text[start]!;
  const place = open === "{" ? /^\s*(?:"[^"\\]*"|[^\s"':,[\]{}]+)\s*:/.exec(group[0]!)?.[0].length : 0;
  const inner: Pieces =
    group.length > 1 || place === undefined
      ? { first: group.join(","), further: [] }
      : cutInline(group[0]!, place, pieceLength, levels - 1);
  const wrap = (entries: readonly string[]) => `${open}${entries.join(",")}${close}\n`;
  return {
    first: text.slice(0, start + 1) + inner.first + text.slice(found.end),
    further: [others.map(wrap), ...inner.further],
  };
}

/** What stands between the commas of a list or map, and where its closing bracket is. Nothing for one with comments. */
function inlineEntries(
  text: string,
  start: number,
): { readonly entries: readonly string[]; readonly end: number } | undefined {
  // Quotes that nobody closes reach to the end: looked for anew from each sign in them, that would take hours.
  const signs = /"[^"\\]*(?:\\[^]?[^"\\]*)*(?:"|$)|(?<=[\s,:[{])'[^']*'|[,[\]{}]|(?<=[\s,[{])#/g;
  const entries: string[] = [];
  let [depth, entryStart] = [0, start + 1];
  signs.lastIndex = start;
  for (let match; (match = signs.exec(text));) {
    const [sign] = match;
    if (sign === "#") return undefined;
    if (sign === "[" || sign === "{") depth++;
    else if (sign === "]" || sign === "}") depth--;
    if (depth > 1 || (depth === 1 && sign !== ",")) continue;
    entries.push(text.slice(entryStart, match.index));
    entryStart = match.index + 1;
    if (depth === 0) return { entries, end: match.index };
  }
  return undefined;
}

/** Neighbours that are short enough together; a long one stands alone. */
function groups<Entry>(
  entries: readonly Entry[],
  lengthOf: (entry: Entry) => number,
  pieceLength: number,
  mayPart: (entry: Entry) => boolean = () => true,
): readonly Entry[][] {
  const found: Entry[][] = [];
  let length = 0;
  for (const [index, entry] of entries.entries()) {
    length += lengthOf(entry) + 1;
    if (index === 0 || (length > pieceLength && mayPart(entries[index - 1]!))) {
      found.push([]);
      length = lengthOf(entry);
    }
    found.at(-1)!.push(entry);
  }
  return found;
}

/** A text that keeps the blank lines below it reads otherwise where a file ends, and a comment would end up elsewhere. */
const mayPart = ({ text }: Lines): boolean =>
  !/[|>]\d?\+/.test(text) && !/^\s*#/.test(text.slice(text.trimEnd().lastIndexOf("\n")));
