import { isMap, isScalar, isSeq, type Scalar } from "yaml";
import { type Lines, readBlock, readKey } from "../../../model/yaml/yaml-lines";
import { readPlainText, readText, readValue, unlessBroken } from "./yaml-values";

/** A text somewhere in a manifest. */
export interface Mention {
  /** The keys that lead to it, without places in lists: nodes, inputs_from, from_node, node_id. */
  readonly place: readonly string[];
  readonly value: string;
  /** Another field beside it, where that is a text. */
  readonly beside: ReadField;
  /** A field of the node in which it stands. */
  readonly ofNode: ReadField;
}

type ReadField = (field: string) => string | undefined;
type Surroundings = Omit<Mention, "value">;
export type Rewrite = (mention: Mention) => string | undefined;

/**
 * Puts other texts into a manifest wherever `rewrite` answers one. Nothing around them changes, and only those nodes and
 * fields are looked at that hold one of `terms`. What can't be parsed stays as it is.
 */
export function rewriteManifest(text: string, terms: Iterable<string>, rewrite: Rewrite): string {
  const wanted = [...terms];
  if (!mayHoldOneOf(wanted, text)) return text;
  const isOfWindows = text.includes("\r\n");
  const plain = isOfWindows ? text.replaceAll("\r\n", "\n") : text;
  const lines: Lines = {
    above: "",
    text: plain.endsWith("\n") ? plain : `${plain}\n`,
    column: 0,
    kind: "file",
  };
  const nothing = () => undefined;
  const changed = rewriteLines(lines, { place: [], beside: nothing, ofNode: nothing }, wanted, rewrite);
  if (changed === lines.text) return text;
  return isOfWindows ? changed.replaceAll("\n", "\r\n") : changed;
}

/** To look for more terms takes longer than what is spared where there is none. */
const mostTerms = 50;

export function mayHoldOneOf(terms: readonly string[], text: string): boolean {
  return terms.length > mostTerms || terms.some((term) => text.includes(term));
}

/** Each level is looked through anew. What nests deeper is parsed in one piece. */
const mostLevels = 100;

function rewriteLines(
  lines: Lines,
  around: Surroundings,
  terms: readonly string[],
  rewrite: Rewrite,
  levels = mostLevels,
): string {
  const { text, column, kind } = lines;
  if (around.place.length < 2 && !mayHoldOneOf(terms, text)) return text;
  const block = levels > 0 ? readBlock(lines) : undefined;
  if (!block) return rewriteValue(lines, around, rewrite);
  const { place } = around;
  const isOfFields = block.entries[0]?.kind === "field";
  const beside = isOfFields ? fieldsIn(block.entries) : around.beside;
  const ofNode = isOfFields && place.length === 1 ? beside : around.ofNode;
  const entries = block.entries.map((entry) => {
    const key = entry.kind === "field" ? readKey(entry.text, entry.column)?.name : undefined;
    const inside = { place: key === undefined ? place : [...place, key], beside, ofNode };
    return entry.above + rewriteLines(entry, inside, terms, rewrite, levels - 1);
  });
  const changed = block.head + entries.join("") + block.below;
  return kind === "item" ? `${changed.slice(0, column)}-${changed.slice(column + 1)}` : changed;
}

/** The lines hold a single value, or a list or map within brackets. */
function rewriteValue(lines: Lines, around: Surroundings, rewrite: Rewrite): string {
  const { text } = lines;
  const plain = readPlainText(lines);
  if (plain !== undefined) {
    const value = rewrite({ ...around, value: plain });
    const start = text.lastIndexOf(plain);
    if (value === undefined) return text;
    return text.slice(0, start) + spell(value, "") + text.slice(start + plain.length);
  }
  const changes: { readonly scalar: Scalar; readonly value: string }[] = [];
  const visit = (value: unknown, own: Surroundings): void => {
    if (isSeq(value)) for (const item of value.items) visit(item, own);
    else if (isMap(value)) {
      const beside = fieldsOfMap(value);
      const ofNode = own.place.length === 1 ? beside : own.ofNode;
      for (const { key, value: field } of value.items) {
        visit(field, { place: [...own.place, String(isScalar(key) ? key.value : key)], beside, ofNode });
      }
    } else if (isScalar(value) && typeof value.value === "string" && !value.type?.startsWith("BLOCK")) {
      const next = rewrite({ ...own, value: value.value });
      if (next !== undefined && next !== value.value) changes.push({ scalar: value, value: next });
    }
  };
  try {
    visit(readValue(lines), around);
  } catch {
    return text;
  }
  return changes.reduceRight((changed, { scalar, value }) => {
    const [start, end] = scalar.range!;
    return changed.slice(0, start) + spell(value, text[start]!) + changed.slice(end);
  }, text);
}

function fieldsIn(entries: readonly Lines[]): ReadField {
  const texts = new Map<string, string | undefined>();
  return (field) => {
    if (!texts.has(field)) {
      const lines = entries.find(({ text, column }) => readKey(text, column)?.name === field);
      texts.set(field, lines && unlessBroken(() => readText(lines)));
    }
    return texts.get(field);
  };
}

function fieldsOfMap(map: { get(key: string): unknown }): ReadField {
  return (field) => {
    const value = map.get(field);
    return typeof value === "string" ? value : undefined;
  };
}

/** With the quotation marks that stood there, or as plain as can be. */
function spell(value: string, quote: string): string {
  if (quote === "'") return `'${value.replaceAll("'", "''")}'`;
  return quote !== '"' && /^[a-z+_][\w+#./:-]*(?<!:)$/i.test(value) ? value : JSON.stringify(value);
}
