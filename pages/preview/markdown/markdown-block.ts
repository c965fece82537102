import type { Token, Tokens } from "marked";

/** A paragraph, a list, a table: what a text is made of at its top level. */
export interface MarkdownBlock {
  readonly start: number;
  readonly source: string;
  readonly tokens: readonly Token[];
  /** It goes on with the one before, which is of the same kind. */
  readonly continues?: boolean | undefined;
  /** Of a table that goes on, to read its rows by. */
  readonly head?: string | undefined;
  /** What it costs to draw it, in letters of plain words. */
  readonly weight?: number;
  /** The number of the last equation up to its end. */
  readonly lastEquation?: number;
  /** It is too long for its marks to mean anything. */
  readonly isPlain?: boolean;
}

const itemsInBlock = 20;
const rowsInBlock = 50;
const lettersInBlock = 2000;
const markupInBlock = 16_000;

/**
 * A long list is made of several, and so are a long paragraph and a long table, each with its head: they grow at their end
 * like any other text. Where `former` stood, they may go on with the one above.
 */
export function blocksOf(token: Token, start: number, former?: MarkdownBlock): readonly MarkdownBlock[] {
  if (token.type === "list") return listBlocks(token as Tokens.List, start, former);
  if (token.type === "table") return tableBlocks(token as Tokens.Table, start, former);
  if (token.type === "html") return markupBlocks(token as Tokens.HTML, start, former);
  if (token.type === "paragraph") return paragraphBlocks(token as Tokens.Paragraph, start, former);
  return [{ start, source: token.raw, tokens: [token] }];
}

function paragraphBlocks(
  paragraph: Tokens.Paragraph,
  start: number,
  former?: MarkdownBlock,
): readonly MarkdownBlock[] {
  const { raw } = paragraph;
  const blocks: MarkdownBlock[] = [];
  let continues = former?.continues && former.tokens[0]?.type === "paragraph";
  let tokens: Token[] = [];
  let begin = 0;
  let end = 0;
  const endBlock = () => {
    blocks.push({
      start: start + begin,
      source: raw.slice(begin, end),
      tokens: [{ ...paragraph, tokens }],
      continues,
    });
    continues = true;
    tokens = [];
    begin = end;
  };
  for (const token of paragraph.tokens) {
    if (end - begin > lettersInBlock && mayBegin(token, tokens.at(-1))) endBlock();
    tokens.push(token);
    end += token.raw.length;
  }
  end = raw.length;
  endBlock();
  return blocks;
}

/** Not within a word; and other signs could, read by themselves, be something else than words. */
const mayBegin = ({ type, raw }: Token, before?: Token) =>
  /[\s\u3000-\u9FFF\uFF00-\uFFEF]$/.test(before?.raw ?? "") &&
  (/^(?:strong|em|codespan)$/.test(type) || (before?.type === "br" && /^\p{L}/u.test(raw)));

function listBlocks(list: Tokens.List, start: number, former?: MarkdownBlock): readonly MarkdownBlock[] {
  const continued = former?.continues ? (former.tokens[0] as Tokens.List) : undefined;
  const number = Number(continued?.start ?? list.start);
  const blocks: MarkdownBlock[] = [];
  for (let index = 0; index < list.items.length; index += itemsInBlock) {
    const items = list.items.slice(index, index + itemsInBlock);
    const source = items.map(({ raw }) => raw).join("");
    const token = { ...list, raw: source, items, start: list.ordered ? number + index : list.start };
    blocks.push({ start, source, tokens: [token], continues: index > 0 || continued !== undefined });
    start += source.length;
  }
  return blocks;
}

function tableBlocks(table: Tokens.Table, start: number, former?: MarkdownBlock): readonly MarkdownBlock[] {
  const lines = table.raw.split(/(?<=\n)/);
  const head = lines.splice(0, 2).join("");
  const blocks: MarkdownBlock[] = [];
  let rowStart = start + head.length;
  let index = 0;
  do {
    let end = index + rowsInBlock;
    let source = lines.slice(index, end).join("");
    // Each block draws the head again. Where that says more than the rows, a small table would become a vast one.
    while (source.length < head.length && end < lines.length) source += lines[end++];
    const tokens = [{ ...table, rows: table.rows.slice(index, end) }];
    const continues = index > 0 || former?.head !== undefined;
    blocks.push(
      continues
        ? { start: rowStart, source, tokens, continues, head }
        : { start, source: head + source, tokens },
    );
    rowStart += source.length;
    index = end;
  } while (index < table.rows.length);
  return blocks;
}

const markupTableHead = /^\s*<table[^<>]*>\s*(?:<thead[^]*?<\/thead>\s*)?(?:<tbody[^<>]*>)?/i;

/** A table that is written as markup is made of several, too, unless its rows hold on to each other. */
function markupBlocks(markup: Tokens.HTML, start: number, former?: MarkdownBlock): readonly MarkdownBlock[] {
  const [head = ""] = markupTableHead.exec(markup.raw) ?? [];
  const rows = markup.raw.slice(head.length);
  if (!head || /<table|\srowspan/i.test(rows)) return [{ start, source: markup.raw, tokens: [markup] }];
  const blocks: MarkdownBlock[] = [];
  let continues = former?.head !== undefined;
  let rowStart = start + head.length;
  let source = "";
  const addBlock = (end: string) => {
    const tokens = [{ ...markup, text: head + source + end }];
    blocks.push(
      continues
        ? { start: rowStart, source, tokens, continues, head }
        : { start, source: head + source, tokens },
    );
    continues = true;
    rowStart += source.length;
    source = "";
  };
  for (const row of rows.split(/(?=<tr)(?<=<\/tr>\s*)/i)) {
    if (source.length > Math.max(markupInBlock, head.length)) addBlock("</table>");
    source += row;
  }
  addBlock("");
  return blocks;
}
