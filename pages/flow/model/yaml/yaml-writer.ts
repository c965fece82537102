import { isPair, isSeq, type Node, type Pair, type YAMLMap, type YAMLSeq } from "yaml";
import { commentLines } from "./inline-layout";
import {
  type FileLayout,
  isFilled,
  type Item,
  newEntry,
  newPair,
  setWrittenText,
  shifted,
  type Surroundings,
  surroundingsOf,
  writtenTextOf,
} from "./yaml-layout";
import { newKey, newValue } from "./yaml-new-text";

/** Writes lists and maps as blocks. Each item looks as it did in its own file, moved to its place in this one. */
export class YamlWriter {
  readonly #layout: FileLayout;
  #text = "";
  /** The block text that was written last, as long as nothing below it tells that it has ended. */
  #openText: { readonly text: string; readonly column: number } | undefined;

  constructor(layout: FileLayout) {
    this.#layout = layout;
  }

  write({ items }: YAMLMap | YAMLSeq): string {
    const { start, end, column } = this.#layout;
    this.#text = start;
    if (items.length > 0) this.#writeItems(items as Item[], column, false);
    else this.#text += "{}\n";
    this.#writeLines(end, 0, 0);
    return this.#text;
  }

  /** The first item may go on in the line of a dash. */
  #writeItems(items: readonly Item[], column: number, goesOn: boolean): void {
    const indent = " ".repeat(column);
    for (const [index, item] of items.entries()) {
      const [holder, value] = isPair(item) ? [item.key, item.value] : [item, item];
      const around = surroundingsOf(holder) ?? (isPair(item) ? newPair : newEntry);
      // A comment between a dash and a block would part them.
      const own =
        value === holder && becomesBlock(value, around) ? commentLines(around.gap + around.behind) : "";
      if (goesOn && index === 0)
        this.#text += commentLines(around.above + own).replaceAll("\n", `\n${indent}`);
      else {
        this.#writeLines(around.above, column - around.column, column);
        this.#writeLines(own, column, column);
        this.#text += indent;
      }
      this.#openText = undefined;
      if (isPair(item)) this.#writeKey(item, around, column);
      else this.#text += shifted(around.mark, column - around.column);
      if (!isFilled(value)) this.#writeValue(value, around, column);
      else if (becomesBlock(value, around)) this.#writeNewBlock(value, around, column);
      else this.#writeBlock(value, around, column);
      this.#writeLines(around.below, column - around.column, column);
    }
  }

  /** With its colon, and an anchor or tag behind it. */
  #writeKey(
    { key, value }: Pair<Node, Node | null>,
    { open, mark, column: former }: Surroundings,
    column: number,
  ): void {
    const written = writtenTextOf(key);
    if (written) {
      this.#text += shifted(open, column - former) + shifted(written.text, column - written.column);
      this.#text += mark || !value ? shifted(mark, column - former) : `\n${" ".repeat(column)}:`;
    } else this.#text += shifted(newKey(key), column) + mark.slice(mark.indexOf(":") + 1);
  }

  #writeBlock(value: YAMLMap | YAMLSeq, { inner = 0, gap, behind }: Surroundings, column: number): void {
    this.#text += gap || `${behind}\n`;
    // Only a list may begin right below its key.
    const further = inner || isSeq(value) ? inner : this.#layout.map;
    this.#writeItems(value.items as Item[], column + further, gap !== "");
  }

  /** One that is new here, or stood within brackets. */
  #writeNewBlock(value: YAMLMap | YAMLSeq, { mark, gap, behind }: Surroundings, column: number): void {
    const items = value.items as Item[];
    if (mark.startsWith("-")) {
      this.#text += mark === "-" ? " " : "\n";
      this.#writeItems(items, column + 2, mark === "-");
    } else {
      const comments = commentLines(gap + behind).replaceAll(/^(?=.)|\n(?!$)/g, " ");
      this.#text += gap.includes("#") ? comments : `${behind}\n`;
      this.#writeItems(items, column + (isSeq(value) ? this.#layout.list : this.#layout.map), false);
    }
  }

  #writeValue(value: Node | null, { inner, gap, ...around }: Surroundings, column: number): void {
    let { behind } = around;
    let written = value ? writtenTextOf(value) : { text: "", column };
    if (!written) {
      written = { text: newValue(value!, this.#layout.map), column: 0 };
      setWrittenText(value!, written);
      behind = behind.replace(/^[ \t]+$/, "");
    }
    const text = shifted(written.text, column - written.column);
    if (text) this.#text += inner === undefined && gap ? shifted(gap, column - around.column) : " ";
    const lineEnd = /^[|>]/.test(text) ? text.indexOf("\n") : -1;
    if (lineEnd < 0) this.#text += `${text}${behind}\n`;
    else this.#text += `${text.slice(0, lineEnd)}${behind}${text.slice(lineEnd)}\n`;
    this.#openText = lineEnd < 0 ? undefined : { text, column };
  }

  /** Writes lines with comments, which stand further in by `shift` than in their file. */
  #writeLines(lines: string, shift: number, column: number): void {
    if (lines === "") return;
    const text = shifted(`\n${lines}`, shift).slice(1);
    this.#text += this.#openText ? belowText(text, this.#openText, column) : text;
    if (text.includes("#")) this.#openText = undefined;
  }
}

/** Whether a value that was none before, or stood within brackets, is to be written as a block. */
function becomesBlock(value: unknown, { inner }: Surroundings): boolean {
  return inner === undefined && isFilled(value);
}

/** Keeps lines out of a block text: those as far in would belong to it, and blank ones too where it keeps those at its end. */
function belowText(lines: string, above: { text: string; column: number }, column: number): string {
  const [header] = /^\S+/.exec(above.text)!;
  const [, spaces = ""] = /^[^\n]*\n(?:[ \t\r]*\n)*( *)[^ \r\n]/.exec(above.text) ?? [];
  const digit = /\d/.exec(header)?.[0];
  const indent = digit ? above.column + Number(digit) : Math.max(spaces.length, above.column + 1);
  const blank = /^(?:[ \t\r]*\n)*/.exec(lines)![0];
  const comments = lines.slice(blank.length);
  return (
    (header.includes("+")
      ? ""
      : blank.replaceAll(/[^\r\n]+/g, (line) => (line.length > indent ? "" : line))) +
    (comments.search(/[^ ]/) < indent
      ? comments
      : comments.replaceAll(/(^|\n)[ \t]+(?=#)/g, `$1${" ".repeat(column)}`))
  );
}
