import { isMap, isScalar, isSeq, type Scalar } from "yaml";
import { parseYaml } from "../../../model/manifest/yaml-text";
import { hasNamedEntries } from "./manifest-lists";
import { type Lines, readBlock } from "./yaml-lines";

/** A text somewhere in a manifest. */
export interface Mention {
  /** The keys that lead to it, without places in lists: nodes, inputs_from, from_node, node_id. */
  readonly place: readonly string[];
  readonly value: string;
  /** The text of another field beside it, or of the entry of a list of nodes in which it stands. */
  readonly beside: (field: string) => string | undefined;
  readonly ofNode: (field: string) => string | undefined;
}

/**
 * Puts other texts into a manifest wherever `rewrite` answers one. Nothing around them changes, and only those nodes and
 * fields are looked at that hold one of `terms`. What can't be parsed stays as it is.
 */
export function rewriteManifest(
  text: string,
  terms: Iterable<string>,
  rewrite: (mention: Mention) => string | undefined,
): string {
  const wanted = [...terms];
  const isMeant = (own: string) => wanted.some((term) => own.includes(term));
  if (!isMeant(text)) return text;
  const change = (lines: Lines, list?: string): string => {
    if (!isMeant(lines.text)) return lines.text;
    const block = lines.kind === "item" ? undefined : readBlock(lines);
    const key = lines.kind === "field" ? /^[\w-]+/.exec(lines.text)?.[0] : undefined;
    const isDivided = lines.kind === "file" || (key !== undefined && hasNamedEntries(key));
    if (!block || !isDivided) return rewriteLines(lines, list, rewrite);
    return block.head + block.entries.map((entry) => entry.above + change(entry, key)).join("") + block.below;
  };
  const isOfWindows = text.includes("\r\n");
  const plain = isOfWindows ? text.replaceAll("\r\n", "\n") : text;
  const changed = change({
    above: "",
    text: plain.endsWith("\n") ? plain : `${plain}\n`,
    column: 0,
    kind: "file",
  });
  return isOfWindows ? changed.replaceAll("\n", "\r\n") : changed;
}

/** The lines hold a field, or an entry of a list. */
function rewriteLines(
  { text }: Lines,
  list: string | undefined,
  rewrite: (mention: Mention) => string | undefined,
): string {
  const { contents, errors } = parseYaml(text);
  if (errors.length > 0) return text;
  const changes: { readonly scalar: Scalar; readonly value: string }[] = [];
  const visit = (value: unknown, place: readonly string[], fields: Fields, node: Fields): void => {
    if (isSeq(value)) for (const item of value.items) visit(item, place, fields, node);
    else if (isMap(value)) {
      const own = fieldsOfMap(value);
      for (const { key, value: field } of value.items) {
        visit(field, [...place, String(isScalar(key) ? key.value : key)], own, place.length < 2 ? own : node);
      }
    } else if (isScalar(value) && typeof value.value === "string" && !value.type?.startsWith("BLOCK")) {
      const next = rewrite({ place, value: value.value, beside: fields, ofNode: node });
      if (next !== undefined && next !== value.value) changes.push({ scalar: value, value: next });
    }
  };
  visit(contents, list === undefined ? [] : [list], noFields, noFields);
  return changes.reduceRight((changed, { scalar, value }) => {
    const [start, end] = scalar.range!;
    return changed.slice(0, start) + spell(value, text[start]!) + changed.slice(end);
  }, text);
}

type Fields = (field: string) => string | undefined;
const noFields: Fields = () => undefined;

function fieldsOfMap(map: { get(key: string): unknown }): Fields {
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
