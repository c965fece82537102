import type { Node } from "yaml";

const blanks = /(?:[ \t\r\n]|#[^\n]*)*/y;
const word = /[^ \t\r\n]*/y;
const anchor = /&[^ \t\r\n]+[ \t\r\n]*/;

/** The text of a parsed file, from which the pieces are taken over as they are. */
export class SourceText {
  readonly text: string;
  readonly #refused: ReadonlySet<number>;
  readonly #hasAliases: boolean;

  /** `refused` are the places of values that other readers wouldn't take as they stand there. */
  constructor(text: string, refused: ReadonlySet<number>, hasAliases: boolean) {
    this.text = text;
    this.#refused = refused;
    this.#hasAliases = hasAliases;
  }

  accepts(value: Node): boolean {
    return !this.#refused.has(value.range![0]);
  }

  /** Where the next thing begins that is neither blank nor a comment. */
  skipBlanks(from: number): number {
    blanks.lastIndex = from;
    blanks.exec(this.text);
    return blanks.lastIndex;
  }

  skipWord(from: number): number {
    word.lastIndex = from;
    word.exec(this.text);
    return word.lastIndex;
  }

  /** Where aliases get written out, nobody needs the anchor. */
  withoutAnchor(text: string): string {
    return this.#hasAliases ? text.replace(anchor, "") : text;
  }
}
