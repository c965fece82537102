/*
 * Writes a random flow manifest as YAML text, the same one for the same seed. `write` puts a head,
 * five fields in random order and a foot together; values nest through `#value`, `#block`,
 * `#items` and `#inline` until their depth is used up. Every choice draws from one row of random
 * numbers, so one more draw anywhere changes what follows it. One counter names keys, anchors and
 * comments, which keeps them all apart.
 */
import { seededRandom } from "#/base/seeded-random";

const long = "long ".repeat(30);
/**
 * Plain values whose writing is lost once they are read: 1.50 becomes 1.5, 0x1F becomes 31, and
 * the long number is beyond what a double holds exactly.
 */
const words = [
  "",
  "~",
  "0",
  "1.50",
  "0x1F",
  "12345678901234567890",
  "1e3",
  "yes",
  ".inf",
  "word",
  "two  words",
  "a#b",
];
const texts = [
  "http://a.b/c?d=e#f",
  "-1 - 2",
  "一二 三",
  "\u3000宽",
  `"no # comment"`,
  "'it''s'",
  `"a\\tb\\u4e00"`,
  "!!str 12",
];
/**
 * YAML reserves the first sign of each, so they may not stand without quotes. `isMistake` lets
 * them pass all the same.
 */
const refused = ["%known%", "@makers/cups::pour", "`code`"];
const lines = ["text", "Answer: ", "  further in", "", "  ", "# no comment", "多行", "\tTab", "--- "];

/**
 * Writes manifests of flows in all the ways that YAML allows, people choose and their tools know. Now and then it goes too
 * far, and no parser takes the file.
 */
export class RandomYaml {
  /** Whether everything may stay as it is, for want of brackets, aliases, and texts that need quotes. */
  readonly isPlain: boolean;
  readonly #next: () => number;
  readonly #anchors: string[] = [];
  #count = 0;

  constructor(seed: number) {
    this.#next = seededRandom(seed);
    this.isPlain = this.#below(2) === 0;
  }

  /** Each comment in it reads otherwise. */
  write(): string {
    // The last choice is a byte order mark.
    const head = this.#pick("", "", "", "%YAML 1.2\n---\n", "---\n", `---${this.#behind()}\n`, "\uFEFF");
    const foot = this.#pick("", "", "", "...\n", `...\n${this.#above(0)}`, "\n\n");
    const text = `${head}${this.#above(0)}${this.#fields()}${this.#above(0)}${foot}`;
    // Only files that aren't plain can lose their last line end, one in eight of them.
    const complete = this.isPlain || this.#below(8) > 0 ? text : text.replace(/\n$/, "");
    return this.#below(4) > 0 ? complete : complete.replaceAll("\n", "\r\n");
  }

  #fields(): string {
    const fields = ["title", "description", "icon", "own", "nodes"].map((key) => {
      const value = key === "nodes" ? this.#nodes(0) : key === "own" ? this.#value(0, 3) : this.#scalar(0);
      // The fields are written in a fixed order and shuffled afterwards. So an alias in `nodes`
      // can end up before its anchor in `own`, which is one way in which a file goes too far.
      return { place: this.#next(), text: `${this.#above(0)}${key}:${value}` };
    });
    return fields
      .toSorted((a, b) => a.place - b.place)
      .map(({ text }) => text)
      .join("");
  }

  #nodes(parent: number): string {
    const column = parent + this.#pick(0, 1, 2, 4);
    const gap = this.#pick(" ", " ", "   ");
    // Where the further fields of a node have to begin to line up with the first: column 2 and
    // three blanks behind the dash give 6.
    const inner = column + 1 + gap.length;
    const nodes = ["a", "b", "c"].map((id) => {
      const fields = [`node_id: ${this.#pick(id, `'${id}'`, `"${id}"`)}${this.#behind()}\n`];
      if (this.#below(2) > 0) fields.push(`title:${this.#scalar(inner)}`);
      if (this.#below(2) > 0) fields.push(`${this.#key(inner)}${this.#value(inner, 2)}`);
      if (this.#below(2) > 0) fields.push(`inputs_from:${this.#inputs(inner)}`);
      if (this.#below(3) === 0) fields.reverse();
      const between = () => this.#above(inner) + " ".repeat(inner);
      return this.#item(
        column,
        `-${gap}${fields.map((field, at) => (at > 0 ? between() : "") + field).join("")}`,
      );
    });
    return `${this.#behind()}\n${nodes.join("")}`;
  }

  #inputs(parent: number): string {
    const column = parent + this.#pick(0, 2, 3);
    const inputs = ["x", "y"].map((handle) => {
      const value = `${" ".repeat(column + 2)}value:${this.#value(column + 2, 2)}`;
      return this.#item(column, `- handle: ${handle}${this.#behind()}\n${value}`);
    });
    return `${this.#behind()}\n${inputs.join("")}`;
  }

  /** All that follows a colon or dash, with the end of the line. */
  #value(column: number, depth: number): string {
    // 0 and 1 give a list, 2 and 3 a map, 4 to 6 a single value, 7 and 8 brackets, 9 an anchor or
    // alias. Plain files stop at 6. At depth 0 a single value is left.
    const kind = depth > 0 ? this.#below(this.isPlain ? 7 : 10) : 9;
    if (kind < 4) return this.#block(column, depth, kind < 2);
    if (kind < 7 || depth === 0) return this.#scalar(column);
    if (kind < 9) return `${this.#gap(column)}${this.#inline(column, depth)}${this.#behind()}\n`;
    if (this.#anchors.length > 0 && this.#below(2) > 0) {
      return ` *${this.#pick(...this.#anchors)}${this.#behind()}\n`;
    }
    const anchor = `k${this.#count++}`;
    // Depth 1 lets the list hold single values only, so no anchor stands within another.
    const value = this.#below(2) > 0 ? this.#block(column, 1, true) : this.#scalar(column);
    this.#anchors.push(anchor);
    return ` &${anchor}${value}`;
  }

  #block(parent: number, depth: number, isList: boolean): string {
    const column = parent + this.#pick(1, 2, 4);
    return `${this.#behind()}\n${this.#items(column, depth, isList).join("")}`;
  }

  #items(column: number, depth: number, isList: boolean): readonly string[] {
    const items = Array.from({ length: 1 + this.#below(2) }, () => {
      if (!isList) return this.#key(column) + this.#value(column, depth - 1);
      if (depth === 1 || this.#below(2) > 0) return `-${this.#value(column, depth - 1)}`;
      // Its first item may stand in the line of the dash.
      const further = this.#items(column + 2, depth - 1, this.#below(2) > 0);
      // At column 2 the inner items are indented by 4. Trimming pulls the first up behind the
      // dash, where it begins at column 4 again, in line with the next.
      return `- ${further.join("").trimStart()}`;
    });
    return items.map((item) => this.#item(column, item));
  }

  #item(column: number, text: string): string {
    return this.#above(column) + " ".repeat(column) + text;
  }

  #key(column: number): string {
    const name = `k${this.#count++}`;
    const next = `\n${" ".repeat(column)}`;
    const simple = this.#pick(name, `${name} `, `"${name}"`, `'${name} 键'`, `!!str ${name}`);
    // A key that runs over several lines is allowed only behind a question mark, with its colon on
    // a line of its own.
    const folded = this.#pick(`${long}${next}  ${name}`, `"${long}${next}  ${name}"`, `|-${next}   ${name}`);
    return this.#below(3) > 0 ? `${simple}:` : `? ${this.#pick(folded, name + this.#behind())}${next}:`;
  }

  #scalar(column: number): string {
    if (this.#below(3) === 0) return this.#blockText(column);
    const next = `\n${" ".repeat(column + this.#pick(1, 2, 4))}`;
    // These read as "plain over lines", a line break and "again"; as "one two"; and as "one
    // twothree ", since a backslash at the end of a line joins without a blank.
    const folded = [
      `plain${next}over lines\n${next}again`,
      `'one${next}two'`,
      `"one${next}two\\${next}  three "`,
    ];
    const text = this.#pick(...words, ...texts, ...folded, ...(this.isPlain ? [] : refused));
    // An empty text gets no gap, so nothing but a comment or blank follows the colon or dash.
    return `${text && this.#gap(column)}${text}${this.#behind()}\n`;
  }

  #blockText(column: number): string {
    const indent = this.#pick(1, 2, 4);
    const body = [...Array.from({ length: this.#below(4) }, () => this.#pick(...lines)), "end"];
    // A first line that is empty or begins with a blank needs the digit. Otherwise a reader would
    // count the blanks of "  further in" as indentation and lose them.
    const digit = /^\s|^$/.test(body[0]!) || this.#below(3) === 0 ? indent : "";
    const header = `${this.#pick("|", "|", ">")}${digit}${this.#pick("", "-", "+")}${this.#behind()}`;
    const text = body.map((line) => `${" ".repeat(column + indent)}${line}\n`).join("");
    // The additional blank line belongs to the text only after "+".
    return ` ${header}\n${text}${this.#pick("", "", "\n")}`;
  }

  #inline(column: number, depth: number): string {
    const next = `\n${" ".repeat(column + 1)}`;
    const space = () => this.#pick("", " ", " ", next, ` # ${this.#comment()}${next}`);
    const values = ["1.50", "'x'", `"a: b"`, "二", "two words", `over${next}lines`, "[]", "{ }", "@at", "%p"];
    const value = () =>
      depth > 0 && this.#below(3) === 0 ? this.#inline(column, depth - 1) : this.#pick(...values);
    const items = Array.from({ length: this.#below(3) }, () => `${value()}${space()}`);
    if (this.#below(2) > 0) return `[${items.map((item) => space() + item).join(",")}${space()}]`;
    const pairs = items.map((item) => {
      const key = `k${this.#count++}`;
      // Within brackets a value may follow the colon of a quoted key directly, as in {"k5":1.50}.
      return `${space()}${this.#pick(`${key}: `, `"${key}":`, `'${key}' : `, `? ${key} : `)}${item}`;
    });
    return `{${pairs.join(",")}${space()}}`;
  }

  #gap(column: number): string {
    return this.#pick(" ", " ", " ", " ", "   ", "\t", `\n${" ".repeat(column + 2)}`);
  }

  /** Lines that say nothing to a program. */
  #above(column: number): string {
    // Comments also stand at the margin or further in than what they precede, as people leave
    // them.
    const comment = () => `${" ".repeat(this.#pick(column, column, 0, column + 2))}# ${this.#comment()}\n`;
    return this.#pick("", "", "", "\n", " \n", comment(), `${comment()}\n${comment()}`);
  }

  #behind(): string {
    return this.#pick("", "", "", " ", "\t", ` # ${this.#comment()}`, `\t#${this.#comment()}`);
  }

  #comment(): string {
    return `c${this.#count++}c`;
  }

  /**
   * All choices are worked out before one is taken, so those not taken use up draws and numbers
   * too: each `#above` counts three comments and shows two at most. A choice given several times
   * is taken more often.
   */
  #pick<T>(...choices: readonly T[]): T {
    return choices[this.#below(choices.length)]!;
  }

  #below(limit: number): number {
    // For draws from 0 up to but not including 1 this gives 0 to `limit` - 1: 0.99 of 7 is 6.93,
    // thus 6.
    return Math.floor(this.#next() * limit);
  }
}
