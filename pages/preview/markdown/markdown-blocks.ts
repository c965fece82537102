import { Lexer, type Marked, type Token, type Tokens } from "marked";
import { shownWhileGrowing } from "./shown-while-growing";

/** To pair more marks than these takes seconds, and no writer sets so many in one paragraph. */
const mostMarks = 2000;

class ChatLexer extends Lexer {
  override inlineTokens(source: string, tokens: Token[] = []): Token[] {
    if ((source.match(/[*_~]+/g)?.length ?? 0) <= mostMarks) return super.inlineTokens(source, tokens);
    tokens.push({ type: "text", raw: source, text: source, escaped: false });
    return tokens;
  }
}

/** A paragraph, a list, a table: what a text is made of at its top level. */
export interface MarkdownBlock {
  readonly start: number;
  readonly source: string;
  readonly tokens: readonly Token[];
  /** It is a list that goes on with the one before. */
  readonly continues?: boolean;
}

/** A long list is made of several, so that it grows at its end like any other text. */
const itemsInBlock = 20;

/** The last blocks are read and drawn whole whenever they grow. What takes longer than this rests five times as long. */
const longestWithoutRestMs = 10;

/** Reads a text that may grow at its end block by block. What hasn't changed stays the same object. */
export class MarkdownBlocks {
  readonly #syntax: Marked;
  readonly #now: () => number;
  #text = "";
  #wasGrowing = true;
  #blocks: readonly MarkdownBlock[] = [];
  #begunAt: number | undefined;
  #restsUntil = 0;

  constructor(syntax: Marked, now = () => performance.now()) {
    this.#syntax = syntax;
    this.#now = now;
  }

  /** To be told when the newest blocks stand on the page. Answers how long a text that grows then waits for more. */
  drawn(): number {
    const now = this.#now();
    const tookMs = now - (this.#begunAt ?? now);
    if (tookMs > longestWithoutRestMs) this.#restsUntil = now + 5 * tookMs;
    this.#begunAt = undefined;
    return Math.max(0, this.#restsUntil - now);
  }

  /** Answers the same blocks as before while a text that only grows rests. */
  update(content: string, isGrowing: boolean): readonly MarkdownBlock[] {
    const text = content.replaceAll("\r", ""); // the lexer leaves them away, too
    if (text === this.#text && isGrowing === this.#wasGrowing) return this.#blocks;
    const isResting = this.#now() < this.#restsUntil;
    if (isGrowing && isResting && text.startsWith(this.#text)) return this.#blocks;
    this.#begunAt = this.#now();
    const blocks = text.startsWith(this.#text)
      ? this.#continue(text, isGrowing)
      : this.#read(text, 0, isGrowing);
    // A link may be told its address at the end of the text.
    const isComplete = isGrowing || !blocks.some(({ tokens }) => tokens.some(({ type }) => type === "def"));
    this.#text = text;
    this.#wasGrowing = isGrowing;
    this.#blocks = isComplete ? blocks : this.#read(text, 0, isGrowing);
    return this.#blocks;
  }

  /** Reads the last two blocks again: a new one can turn out to go on with the one before, as an item of a list does. */
  #continue(text: string, isGrowing: boolean): readonly MarkdownBlock[] {
    const kept = this.#blocks.slice(0, -2);
    const former = this.#blocks.slice(-2);
    const read = this.#read(text, former[0]?.start ?? 0, isGrowing, former[0]);
    const same = (block: MarkdownBlock, index: number) =>
      former[index]?.source === block.source ? former[index] : block;
    return [...kept, ...read.map(same)];
  }

  /** Reads from `start` on. Where a block stood there before, a list takes its number from it. */
  #read(text: string, start: number, isGrowing: boolean, former?: MarkdownBlock): readonly MarkdownBlock[] {
    const source = text.slice(start);
    const blocks: MarkdownBlock[] = [];
    let openElements = 0;
    for (const token of this.#lex(source, isGrowing)) {
      const { type, raw } = token;
      const last = blocks.at(-1);
      if (openElements > 0 && last) {
        blocks[blocks.length - 1] = { ...last, source: last.source + raw, tokens: [...last.tokens, token] };
      } else if (type === "list") {
        blocks.push(...listBlocks(token as Tokens.List, start, blocks.length === 0 ? former : undefined));
      } else if (type !== "space") {
        blocks.push({ start, source: raw, tokens: [token] });
      }
      if (type === "html") openElements = Math.max(0, openElements + countOpened(raw));
      start += raw.length;
    }
    return blocks;
  }

  #lex(source: string, isGrowing: boolean): readonly Token[] {
    try {
      return new ChatLexer(this.#syntax.defaults).lex(isGrowing ? shownWhileGrowing(source) : source);
    } catch {
      // Marks that stand within each other thousands deep exhaust the stack. They are text.
      return [{ type: "text", raw: source, text: source }];
    }
  }
}

function listBlocks(list: Tokens.List, start: number, former?: MarkdownBlock): MarkdownBlock[] {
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

/** How many more elements a piece of markup opens than it closes. What stands between them belongs to one block. */
function countOpened(markup: string): number {
  const tags = markup.match(/<\/?(?:details|div|center|table|section|figure|blockquote|ul|ol)\b/gi) ?? [];
  return tags.reduce((count, tag) => count + (tag[1] === "/" ? -1 : 1), 0);
}
