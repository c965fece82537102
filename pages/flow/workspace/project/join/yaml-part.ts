/*
 * Cuts a manifest's text into a tree of parts, so that two changed versions can be joined piece by
 * piece without rewriting what stayed. A part keeps its lines as written and looks for entries
 * only when somebody asks, then remembers them. Entries get names that are unique among their
 * siblings, so versions can be matched by name. A join puts the chosen entries' lines together
 * again, at one indentation. Parts don't change from outside: joining and emptying make new ones.
 * Text that can't be parsed makes most look-ups throw, while comparing meanings falls back to the
 * raw text.
 */
import { isCollection, isScalar } from "yaml";
import { type BlockLines, type Lines, readBlock, readKey, shift } from "../../../model/yaml/yaml-lines";
import type { Part } from "./join-parts";
import { hasNamedEntries, holdsFreeData, holdsThings, nameOfEntry, onlyHoldsOthers } from "./manifest-lists";
import {
  asBlock,
  isNothing,
  meaningOf,
  readPlainText,
  readRareKey,
  readValue,
  unlessBroken,
} from "./yaml-values";

/** What a list or map consists of. An empty one has no lines that would show its form. */
interface Inside {
  readonly block?: BlockLines;
  readonly entries: ReadonlyMap<string, YamlPart>;
}

/**
 * A part of a manifest as the lines that it takes up there. What stays as it is keeps every character, and is never
 * parsed: only where two have changed the same does anybody look inside. That fails where the file can't be parsed.
 */
export class YamlPart implements Part<YamlPart> {
  readonly name: string;
  readonly lines: Lines;
  readonly isThing: boolean;
  /**
   * Passed down to all entries: within free data, a field that happens to be called like one of
   * the manifest's lists isn't treated as one.
   */
  readonly #isFree: boolean;
  /**
   * Null means nobody has looked yet, undefined that there is no list or map inside. If looking
   * throws, it stays null and the next reader gets the error again.
   */
  #inside: Inside | undefined | null = null;
  #meaning: string | undefined;

  constructor(name: string, lines: Lines, isFree = false, isThing = false) {
    this.name = name;
    this.lines = lines;
    this.isThing = isThing;
    this.#isFree = isFree || (lines.kind === "field" && holdsFreeData(name));
  }

  /** The whole of a file, whose last line has an end too. */
  static ofFile(text: string): YamlPart {
    return new YamlPart("", { above: "", text, column: 0, kind: "file" });
  }

  get entries(): ReadonlyMap<string, YamlPart> | undefined {
    return this.inside?.entries;
  }

  get inside(): Inside | undefined {
    if (this.#inside === null) this.#inside = this.#look();
    return this.#inside;
  }

  /**
   * False only for a list whose entries are known by what they say: there a changed entry has
   * another name than before.
   */
  get hasNames(): boolean {
    return this.inside?.block?.entries[0]?.kind !== "item" || this.#isNamedList;
  }

  get emptied(): YamlPart | undefined {
    return this.lines.kind === "field" && !this.#isFree && onlyHoldsOthers(this.name)
      ? this.#withNothing()
      : undefined;
  }

  /**
   * For a block, only its entries count, moved to the left margin and trimmed; its head and what
   * stands below are left out.
   */
  get content(): string {
    const plain = readPlainText(this.lines);
    if (plain !== undefined) return plain;
    const { inside, lines } = this;
    const value = inside ? undefined : readValue(lines);
    if (isScalar(value)) return typeof value.value === "string" ? value.value : (value.source ?? "");
    const block = inside?.block;
    const text = block?.entries.map((entry) => entry.above + entry.text).join("") ?? lines.text;
    return shift(text, -(block ?? lines).column).trim();
  }

  /**
   * Stricter than `says`: comments above and the indentation count too.
   */
  equals({ lines }: YamlPart): boolean {
    const { above, text, column } = this.lines;
    return text === lines.text && above === lines.above && column === lines.column;
  }

  says(other: YamlPart): boolean {
    return this.lines.text === other.lines.text || this.#means === other.#means;
  }

  joinedWith(other: YamlPart, base: YamlPart | undefined, entries?: readonly YamlPart[]): YamlPart {
    const lines = entries ? this.#linesOf(entries, other, base) : this.lines;
    // The comments come from `other` only if this side left them as they were in `base`; where
    // both changed them, or there is no base, this side's stay.
    const { above, column } = (this.lines.above === base?.lines.above ? other : this).lines;
    const comments = shift(above, lines.column - column) + (entries ? lines.above : "");
    return new YamlPart(this.name, { ...lines, above: comments }, this.#isFree, this.isThing);
  }

  with(entries: readonly YamlPart[]): YamlPart {
    return this.joinedWith(this, this, entries);
  }

  /** Fails where somebody has written something since that can't be parsed. */
  checkChanges(base: YamlPart | undefined): void {
    if (base && this.equals(base)) return;
    // Only a block is checked entry by entry, down to what differs from the base. A list or map
    // within one line is parsed as a whole instead.
    const entries = readBlock(this.lines) && this.entries;
    if (entries) for (const [name, part] of entries) part.checkChanges(base?.entries?.get(name));
    else if (this.lines.kind === "file" && !this.entries) throw new Error("The file holds no fields");
    else if (readPlainText(this.lines) === undefined) readValue(this.lines);
  }

  get #isNamedList(): boolean {
    return this.lines.kind === "field" && !this.#isFree && hasNamedEntries(this.name);
  }

  get #means(): string {
    if (this.#meaning === undefined) {
      const plain = readPlainText(this.lines);
      const meaning = () => (plain === undefined ? meaningOf(readValue(this.lines)) : JSON.stringify(plain));
      // Lines that can't be parsed stand for themselves, so two of them say the same only if their
      // texts do.
      this.#meaning = unlessBroken(meaning) ?? this.lines.text;
    }
    return this.#meaning;
  }

  #look(): Inside | undefined {
    const block = readBlock(this.lines);
    if (block) return { block, entries: this.#partsOf(block) };
    // A plain word holds no entries, which spares the parser for most fields.
    if (readPlainText(this.lines) !== undefined) return undefined;
    const value = readValue(this.lines);
    if (
      isCollection(value)
        ? value.items.length === 0
        : isNothing(value) && (this.#isNamedList || this.lines.kind === "file")
    ) {
      return { entries: new Map() };
    }
    // Entries of a list like `[a, b]` are cut from a rewritten block; this part's own lines keep
    // their form.
    const written = isCollection(value) ? readBlock(asBlock(this.lines)) : undefined;
    return written && { block: written, entries: this.#partsOf(written) };
  }

  #partsOf(block: BlockLines): ReadonlyMap<string, YamlPart> {
    const isThing = this.#isNamedList && holdsThings(this.name);
    const parts = new Map<string, YamlPart>();
    /** How many entries say the same: a table may have thousands of them. */
    const counts = new Map<string, number>();
    for (const lines of block.entries) {
      const own = lines.kind === "field" ? keyOf(lines) : this.#nameOf(lines);
      if (lines.kind === "field" && parts.has(own)) throw new Error(`${own} stands there twice`);
      let [name, count] = [own, counts.get(own) ?? 0];
      // Equal entries become `a`, `a'1`, `a'2`. Going on from the last count spares trying all
      // former names again.
      while (parts.has(name)) name = `${own}'${++count}`;
      counts.set(own, count);
      parts.set(name, new YamlPart(name, lines, this.#isFree, isThing));
    }
    return parts;
  }

  #nameOf(entry: Lines): string {
    const part = new YamlPart("", entry, this.#isFree);
    if (!this.#isNamedList) return part.#means;
    // The first line is tried as text before the entry is parsed.
    const read = (field: string) => readFirstField(entry, field) ?? part.#textOf(field);
    return nameOfEntry(this.name, read) ?? part.#means;
  }

  #textOf(field: string): string | undefined {
    const lines = this.entries?.get(field)?.lines;
    const value = lines && (readPlainText(lines) ?? readValue(lines));
    return isScalar(value) ? String(value.value) : (value as string | undefined);
  }

  /** With other entries, in the form of whoever has some. */
  #linesOf(entries: readonly YamlPart[], other: YamlPart, base: YamlPart | undefined): Lines {
    const sides = [this, other];
    const like = sides.find((side) => side.inside?.block) ?? this;
    const { lines } = like;
    const block = like.inside?.block;
    // With no entries left, a side that has no block lends its lines; otherwise the empty form is
    // written anew.
    if (!block || entries.length === 0)
      return (sides.find((side) => !side.inside?.block) ?? this.#withNothing()).lines;
    const around = (place: "head" | "below") => {
      const [own, others, former] = [this, other, base].map((side) => side?.inside?.block);
      // Head and end are chosen separately: each is this side's if it changed them or the other
      // has no block, else the other's.
      const changed = own && (own[place] !== former?.[place] || !others) ? own : others!;
      return shift(changed[place], block.column - changed.column);
    };
    const body = entries.map(({ lines: { above, text, column } }) =>
      shift(above + text, block.column - column),
    );
    const text = [around("head"), ...body, around("below")].join("");
    if (lines.kind !== "item") return { ...lines, above: "", text };
    // The dash stands before the first field, and comments above both.
    const comments = /^(?: *(?:#.*)?\n)*/.exec(text)![0];
    // With the dash at column 2, `    id: a` becomes `  - id: a`: the dash replaces one space, so
    // the fields below stay aligned.
    const own = text.slice(comments.length);
    return {
      ...lines,
      above: shift(comments, lines.column - block.column),
      text: `${own.slice(0, lines.column)}-${own.slice(lines.column + 1)}`,
    };
  }

  #withNothing(): YamlPart {
    const { lines, inside } = this;
    const nothing = inside?.block?.entries[0]?.kind === "item" ? "[]" : "{}";
    // A field keeps its key as it was spelled: `nodes:` with items below becomes `nodes: []`.
    const start = lines.kind === "field" ? lines.text.slice(0, readKey(lines.text, lines.column)!.end) : "";
    const text = lines.kind === "file" ? "" : `${start || `${" ".repeat(lines.column)}-`} ${nothing}\n`;
    return new YamlPart(this.name, { ...lines, text }, this.#isFree, this.isThing);
  }
}

function keyOf(lines: Lines): string {
  return readKey(lines.text, lines.column)?.name ?? readRareKey(lines);
}

/** A field in the first line of an entry, where most names stand. Nothing for what isn't surely a text. */
function readFirstField({ text, column }: Lines, field: string): string | undefined {
  if (!text.startsWith(`- ${field}: `, column)) return undefined;
  // Without its dash the line reads as a field at column 0. A quoted value or a number gives
  // nothing here, and the caller parses the entry.
  return readPlainText({
    above: "",
    text: text.slice(column + 2, text.indexOf("\n") + 1),
    column: 0,
    kind: "field",
  });
}
