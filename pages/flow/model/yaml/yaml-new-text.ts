import { Document, isCollection, isScalar, isSeq, type Node, Pair, Scalar, YAMLMap } from "yaml";

const fields = new YAMLMap();
/** Programs that read by the rules of YAML 1.1 take more words for something else than a text: "no", "12:30". */
const document = new Document(fields, { compat: "yaml-1.1" });

/** A key that stands in no file as it is, with its colon. */
export function newKey(key: Node): string {
  const make = () => {
    const text = write(new Pair(isScalar(key) ? bare(key) : key, 0), 2);
    return text.slice(0, text.lastIndexOf(":") + 1);
  };
  return isScalar(key) ? remembered(key, "key", make) : make();
}

/** One line without signs that are written in other ways. */
const simpleLine = /^[^\p{C}\p{Z}\\]+(?: +[^\p{C}\p{Z}\\]+)*$/u;
/** What a text can't hold without quotes. */
const needsQuotes = /^[,[\]{}#&*!|>'"%@`]|^[?-](?: |$)|: | #|:$/;
const isWord = /^(?!(?:true|false|null|yes|no|on|off|y|n)$)\p{L}/iu;

/**
 * What the library writes for numbers and simple texts: tables are full of them, and it takes long for each. Nothing for
 * others.
 */
function quickText({ type = Scalar.PLAIN, value }: Scalar): string | undefined {
  if (type !== Scalar.PLAIN) return undefined;
  if (typeof value === "number") {
    return Number.isFinite(value) && !Object.is(value, -0) ? String(value) : undefined;
  }
  if (typeof value !== "string" || !simpleLine.test(value)) return undefined;
  if (!needsQuotes.test(value)) return isWord.test(value) ? value : undefined;
  if (!value.includes('"')) return `"${value}"`;
  return value.includes("'") ? undefined : `'${value}'`;
}

/** A value that stands in no file as it is: a scalar, or an empty list or map. */
export function newValue(value: Node, indent: number): string {
  if (isCollection(value)) return isSeq(value) ? "[]" : "{}";
  if (!isScalar(value)) return String(value);
  const text = quickText(value);
  if (text !== undefined) return text;
  if (hasEndlessLines(value.value)) return JSON.stringify(value.value);
  return remembered(value, indent, () => {
    // The library writes a block that begins with a space as if everything were indented by two.
    const text = write(new Pair("k", bare(value)), /^[ \n]/.test(String(value.value)) ? 2 : indent);
    return text.slice("k:".length).replace(/^ /, "").replace(/\n$/, "");
  });
}

/** Nobody reads so many in their file, where each would be indented: a text of a million took a second. */
const mostLines = 20_000;

const hasEndlessLines = (value: unknown): boolean =>
  typeof value === "string" &&
  value.length > mostLines &&
  value.split("\n", mostLines + 1).length > mostLines;

function write(pair: Pair, indent: number): string {
  fields.items = [pair];
  return document.toString({ nullStr: "", lineWidth: 0, indent });
}

/** Nodes that come together say much the same, and the library takes long for each word. */
const written = new Map<string, string>();
const most = { texts: 10_000, letters: 100 };

function remembered({ type, value }: Scalar, place: number | "key", make: () => string): string {
  if (typeof value !== "string" || value.length > most.letters) return make();
  const key = `${type} ${place} ${value}`;
  let text = written.get(key);
  if (text === undefined) {
    if (written.size === most.texts) written.clear();
    written.set(key, (text = make()));
  }
  return text;
}

/** Without a comment, which has its place already, and without a tag, which told how to read the former value. */
function bare({ value, type }: Scalar): Scalar {
  const scalar = new Scalar(value);
  // Blanks alone would get lost in a block.
  scalar.type = typeof value === "string" && /^\s+$/.test(value) ? "QUOTE_DOUBLE" : type!;
  return scalar;
}
