import type { Links, Marked, Token, Tokens } from "marked";
import { ChatLexer } from "./chat-lexer";
import { definedLinks } from "./defined-links";
import { EquationCounter } from "./formulas/equation-counter";
import { HeldPictures } from "./held-pictures";
import { blocksOf, type MarkdownBlock } from "./markdown-block";
import {
  countFormulaMarks,
  weightOfMarkup,
  weightOfPlace,
  weightWithCells,
  weightWithPictures,
} from "./markdown-weight";
import { shownWhileGrowing } from "./shown-while-growing";

/** So much is read at a time, which takes a moment whatever it holds. The page does its other work before the rest. */
const slice = 16_000;

/** A page of markup, or a table of more than a thousand rows. */
const longestBlock = 32_000;

/** With all that its elements say about themselves, such as addresses. */
const longestMarkup = 4 * longestBlock;

/** To read more would take longer than anybody waits. */
const longestText = 5_000_000;

/** The last blocks are read and drawn whole whenever they grow. What takes longer than this rests five times as long. */
const longestWithoutRestMs = 10;

/** Reads a text block by block, slice by slice, also while it grows. What hasn't changed stays the same object. */
export class MarkdownBlocks {
  readonly #syntax: Marked;
  readonly #now: () => number;
  /** The pictures in the text. Its blocks hold only marks of them. */
  readonly pictures = new HeldPictures();
  readonly equations: EquationCounter;
  #whole = "";
  #isGrowing = true;
  /** How much of the text the blocks hold. */
  #end = 0;
  #blocks: readonly MarkdownBlock[] = [];
  /** What was shown before. Each stands until its place has been read again. */
  #former: readonly MarkdownBlock[] = [];
  #links: Links = {};
  #begunAt: number | undefined;
  #restsUntil = 0;

  constructor(syntax: Marked, now = () => performance.now()) {
    this.#syntax = syntax;
    this.equations = new EquationCounter(syntax);
    this.#now = now;
  }

  /** More of the text waits to be read. */
  get isBehind(): boolean {
    return this.#end < this.#whole.length;
  }

  /** What it takes to draw as much of a text as is read at a time. */
  static weightOfBeginning(content: string): number {
    return weightWithCells(content.slice(0, slice));
  }

  /** To be told when the newest blocks stand on the page. Answers when to come for more, if there may be more by then. */
  drawn(): number | undefined {
    const now = this.#now();
    const tookMs = now - (this.#begunAt ?? now);
    this.#begunAt = undefined;
    if (this.isBehind) return 0;
    if (tookMs > longestWithoutRestMs) this.#restsUntil = now + 5 * tookMs;
    return this.#restsUntil > now ? this.#restsUntil - now : undefined;
  }

  /** As they were read last. While more waits to be read, only what it can't change any more. */
  get blocks(): readonly MarkdownBlock[] {
    if (!this.isBehind) return this.#blocks;
    const { settled, end } = this.#settled();
    return [...settled, ...this.#former.filter(({ start }) => start >= end)];
  }

  /** Answers the same blocks as before while a text that only grows rests. */
  update(content: string, isGrowing: boolean): readonly MarkdownBlock[] {
    const text = content.replaceAll(/\r\n?/g, "\n"); // as the lexer reads them
    const whole = this.pictures.takeOut(text, isGrowing);
    const isNew = whole !== this.#whole || isGrowing !== this.#isGrowing;
    const goesOn = whole.startsWith(this.#whole);
    const isResting = isGrowing && goesOn && this.#now() < this.#restsUntil;
    if (isResting || !(isNew || this.isBehind)) return this.blocks;
    this.#begunAt = this.#now();
    this.#former = goesOn ? this.blocks : [];
    // A link may be told its address at the end of the text.
    const links = isNew && !isGrowing ? definedLinks(whole, this.#syntax) : this.#links;
    if (!goesOn || (links !== this.#links && hasAny(links, this.#links))) {
      this.#blocks = [];
      this.#end = 0;
    }
    this.#links = links;
    this.#whole = whole;
    this.#isGrowing = isGrowing;
    this.#readOn();
    return this.blocks;
  }

  /** The last two blocks may change: a new one can turn out to go on with the one before, as an item of a list does. */
  #settled(): { readonly settled: readonly MarkdownBlock[]; readonly end: number } {
    const blocks = this.#blocks;
    const isSettled = ({ isPlain }: MarkdownBlock, index: number) => isPlain || index < blocks.length - 2;
    const settled = blocks.slice(0, blocks.findLastIndex(isSettled) + 1);
    return { settled, end: blocks[settled.length]?.start ?? endOf(settled.at(-1)) };
  }

  #readOn(): void {
    if (this.#end >= longestText) return this.#leaveRest();
    const { settled, end: start } = this.#settled();
    const open = this.#blocks.slice(settled.length);
    // Of long code each step reads twice as much, so that all of them cost little more than the last one.
    this.#end += isCode(open.at(-1)) ? Math.max(slice, this.#end - start) : sliceOf(this.#whole, this.#end);
    this.#end = Math.min(this.#whole.length, this.#end);
    const isOpen = this.#isGrowing || this.isBehind;
    const read = this.#read(this.#whole.slice(start, this.#end), start, open[0]);
    const blocks = [...settled];
    for (const [index, each] of read.entries()) {
      const before = blocks.at(-1);
      const block = withinMeasure(each, isOpen, before);
      const lastEquation = this.equations.count(block, before?.lastEquation ?? 0);
      blocks.push(open[index]?.source === block.source ? open[index] : { ...block, lastEquation });
    }
    this.#blocks = blocks;
  }

  #leaveRest(): void {
    const source = this.#whole.slice(this.#end);
    if (source) this.#blocks = [...this.#blocks, plainBlock(this.#end, source, this.#blocks.at(-1))];
    this.#end = this.#whole.length;
  }

  /** Reads what begins at `start`. Where a block stood there before, it may go on with the one above. */
  #read(source: string, start: number, former?: MarkdownBlock): readonly MarkdownBlock[] {
    const blocks: MarkdownBlock[] = [];
    const head = former?.head ?? "";
    start -= head.length;
    let openElements = 0;
    let weight = 0;
    for (const token of this.#lex(head + source)) {
      const { type, raw } = token;
      const last = blocks.at(-1);
      weight += weightOfMarkup(raw);
      // What no block has room for goes on behind the element, and keeps its own look.
      if (openElements > 0 && last && weight <= longestBlock) {
        blocks[blocks.length - 1] = {
          ...last,
          source: last.source + raw,
          tokens: [...last.tokens, token],
          weight,
        };
      } else if (type !== "space") {
        blocks.push(...blocksOf(token, start, blocks.length === 0 ? former : undefined));
        weight = weightOfMarkup(blocks.at(-1)!.source);
      }
      if (type === "html") openElements = Math.max(0, openElements + countOpened(raw));
      start += raw.length;
    }
    return blocks;
  }

  #lex(source: string): readonly Token[] {
    const lexer = new ChatLexer(this.#syntax.defaults);
    const shown = this.#isGrowing ? shownWhileGrowing(source) : source;
    try {
      // The lexer adds the notes that it finds, and looks each mark up among all that it has.
      lexer.tokens.links = this.#isGrowing ? definedLinks(shown, this.#syntax) : { ...this.#links };
      return lexer.lex(shown);
    } catch {
      // Marks that stand within each other thousands deep exhaust the stack. They are text.
      return [{ type: "text", raw: source, text: source }];
    }
  }
}

const isCode = (block?: MarkdownBlock) => block?.tokens[0]?.type === "code";

const isDiagram = ({ tokens: [code] }: MarkdownBlock) => (code as Tokens.Code).lang === "mermaid";

const endOf = (block?: MarkdownBlock) => (block ? block.start + block.source.length : 0);

const hasAny = (...links: readonly Links[]) => links.some((each) => Object.keys(each).length > 0);

/** To set more of them takes longer than anything else of the same length. */
const mostFormulas = 150;

function sliceOf(text: string, start: number): number {
  const isHeavy = (part: string) =>
    weightWithPictures(part) > 2 * slice || countFormulaMarks(part) > 2 * mostFormulas;
  let length = slice;
  while (length > slice / 16 && isHeavy(text.slice(start, start + length))) length /= 2;
  return length;
}

/** Browsers take long to find where to break such a word. */
const isEndless = (word: string) => word.length > 5000;

/** A block that is too long ends as plain text, with the last line that has come. What follows it is read anew. */
function withinMeasure(block: MarkdownBlock, isOpen: boolean, before?: MarkdownBlock): MarkdownBlock {
  const { start, source } = block;
  if (isCode(block)) return { ...block, weight: source.length + (isDiagram(block) ? weightOfPlace : 0) };
  const isShort = source.length <= longestMarkup && (block.weight ?? weightOfMarkup(source)) <= longestBlock;
  if (isShort && !source.split(/\s/).some(isEndless)) {
    return { ...block, weight: weightWithPictures(source) };
  }
  const end = isOpen ? source.lastIndexOf("\n") + 1 : 0;
  return plainBlock(start, end ? source.slice(0, end) : source, before);
}

function plainBlock(start: number, source: string, before?: MarkdownBlock): MarkdownBlock {
  return { start, source, tokens: [], isPlain: true, continues: before?.isPlain };
}

/** How many more elements a piece of markup opens than it closes. What stands between them belongs to one block. */
function countOpened(markup: string): number {
  const tags = markup.match(/<\/?(?:details|div|center|table|section|figure|blockquote|ul|ol)\b/gi) ?? [];
  return tags.reduce((count, tag) => count + (tag[1] === "/" ? -1 : 1), 0);
}
