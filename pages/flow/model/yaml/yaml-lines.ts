// Cuts a YAML file into the lines of its lists and maps. It looks at little more than indentation, so it takes next to no
// time, however long the file. The lines of the file end with "\n", its last one too.

/** What stands in a file for one value, with its key or dash. */
export interface Lines {
  /** Comments and blank lines. */
  readonly above: string;
  readonly text: string;
  /** Where its own lines begin. */
  readonly column: number;
  readonly kind: "file" | "field" | "item";
}

/** Entries that stand below each other. */
export interface BlockLines {
  /** What stands before them: the line of their key. */
  readonly head: string;
  readonly entries: readonly Lines[];
  /** Where the entries begin. */
  readonly column: number;
  readonly below: string;
}

const dash = /-(?=\s)/y;
/** Goes on with a value that began at the same column: an inline list or map, or a key with a line of its own. */
const continuation = /[\]}]|:(?=\s)/y;
const keepsBlankLines = /[-:]\s+[|>]\d?\+/;
const key =
  /(?:[!&]\S*[ \t]+)*(?:"([^"\\\n]*)"|'([^'\n]*)'|((?:[^\s"'#\-?:,[\]{}&*!|>%@`]|[-?:](?=\S))(?:[^\n#:]|:(?=\S)|(?<=\S)#)*?(?<![ \t])))[ \t]*:(?=\s)/y;

/** The entries of a list or map; nothing for a single value, and for lists and maps within one line. */
export function readBlock({ text, column, kind }: Lines): BlockLines | undefined {
  let [head, body, foot] = ["", text, ""];
  if (kind === "item") body = text.replace("-", " ");
  if (kind === "file") {
    [head] = /^\uFEFF?(?:(?:[%#][^\n]*\n|[^\S\n]*\n)*---[ \t\r]*(?:#[^\n]*)?\n)?/.exec(text)!;
    const end = text.search(/^\.\.\.\s/m);
    if (end >= 0) [body, foot] = [text.slice(0, end), text.slice(end)];
  }
  if (kind === "field") {
    const end = readKey(text, column)?.end;
    if (end === undefined || !/(?:[ \t]+[!&]\S*)*[ \t\r]*(?:#[^\n]*)?\n/y.test(text.slice(end)))
      return undefined;
    head = text.slice(0, text.indexOf("\n") + 1);
  }
  body = body.slice(head.length);
  const start = body.search(/^[ \t]*[^\s#]/m);
  const first = skipSpaces(body, start);
  if (start < 0 || body[first] === "\t") return undefined;
  const isList = matchesAt(dash, body, first);
  if (!isList && !readKey(body, first) && !/^\?\s/.test(body.slice(first, first + 2))) return undefined;
  const cut = cutBlock(body, first - start, isList ? "item" : "field");
  return cut && { ...cut, head, column: first - start, below: cut.below + foot };
}

/** The key that stands at a place, and where it ends. Nothing for one in a form that hardly anybody writes. */
export function readKey(
  text: string,
  place: number,
): { readonly name: string; readonly end: number } | undefined {
  key.lastIndex = place;
  const match = key.exec(text);
  return match ? { name: match[1] ?? match[2] ?? match[3]!, end: key.lastIndex } : undefined;
}

/** Moves lines to another column. */
export function shift(text: string, columns: number): string {
  if (columns === 0) return text;
  if (columns > 0) return text.replaceAll(/^(?=.)/gm, " ".repeat(columns));
  return text.replaceAll(new RegExp(`^ {1,${-columns}}`, "gm"), "");
}

/** Nothing for lines that are no list or map, whoever wrote them. */
function cutBlock(
  text: string,
  column: number,
  kind: "field" | "item",
): Pick<BlockLines, "entries" | "below"> | undefined {
  const entries: Lines[] = [];
  let [aboveStart, start, gapStart] = [0, -1, -1];
  const endEntry = (next: number) => {
    let end = gapStart < 0 ? next : gapStart;
    if (start < 0) return;
    if (gapStart >= 0 && keepsBlankLines.test(text.slice(start, end))) {
      end += /(?:\r?\n)*/y.exec(text.slice(end))![0].length;
    }
    entries.push({ above: text.slice(aboveStart, start), text: text.slice(start, end), column, kind });
    aboveStart = end;
  };
  for (let line = 0; line < text.length; line = text.indexOf("\n", line) + 1) {
    const first = skipSpaces(text, line);
    const indent = first - line;
    const sign =
      text[first] === "\t" ? text.slice(first, text.indexOf("\n", first) + 1).trimStart()[0] : text[first];
    if (sign === undefined || /[\r\n]/.test(sign) || (sign === "#" && (indent <= column || start < 0))) {
      if (gapStart < 0) gapStart = line;
      continue;
    }
    if (indent < column || (indent > column && start < 0)) return undefined;
    const isItem = indent === column && matchesAt(dash, text, first);
    if (kind === "item" && indent === column && !isItem) return undefined;
    if (indent === column && (kind === "item" || (!isItem && !matchesAt(continuation, text, first)))) {
      endEntry(line);
      start = line;
    }
    gapStart = -1;
  }
  endEntry(text.length);
  return { entries, below: text.slice(aboveStart) };
}

function skipSpaces(text: string, from: number): number {
  let place = from;
  while (text[place] === " ") place++;
  return place;
}

function matchesAt(pattern: RegExp, text: string, place: number): boolean {
  pattern.lastIndex = place;
  return pattern.test(text);
}
