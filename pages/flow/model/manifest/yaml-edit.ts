import {
  type Document,
  isMap,
  isScalar,
  isSeq,
  type Node,
  type Pair,
  Scalar,
  type YAMLMap,
  type YAMLSeq,
} from "yaml";
import { contentKeys } from "#/base/content-keys";
import { equalData } from "#/base/equality";
import { firstByKey } from "#/base/first-by-key";
import { isRecord } from "#/base/is-record";
import { passAbove, setSurroundings, surroundingsOf } from "../yaml/yaml-layout";
import { setScalar } from "../yaml/yaml-text";
import { data, type Format } from "./format";

/** The pair of a key, which may stand in the file as a number. */
export function findPair(map: YAMLMap, key: string): FoundPair | undefined {
  return map.items.find((pair) => nameOfPair(pair) === key) as never;
}

type FoundPair = Pair<unknown, Node | null>;

const nameOfPair = ({ key }: Pair): string => String(isScalar(key) ? key.value : key);

/** The plain data under a key; nothing where the key is not. */
export function readKey(document: Document, map: YAMLMap, key: string): unknown {
  return readPair(document, findPair(map, key));
}

function readPair(document: Document, pair: FoundPair | undefined): unknown {
  return pair && (pair.value ? pair.value.toJS(document) : null);
}

/** Makes a key hold a value, or takes it away when there is none. What already reads like the value is left alone. */
export function writeKey<T>(
  document: Document,
  map: YAMLMap,
  key: string,
  value: T | undefined,
  format: Format<T>,
): void {
  writePair(document, map, [key, findPair(map, key)], value, format);
}

function writePair<T>(
  document: Document,
  map: YAMLMap,
  [key, pair]: readonly [key: string, pair: FoundPair | undefined],
  value: T | undefined,
  format: Format<T>,
): void {
  const current = format.read(readPair(document, pair));
  if (equalData(current, value)) return;
  if (value === undefined) removePair(map, pair!);
  else if (pair) pair.value = writeNode(document, pair.value, value, format);
  else map.items.push(document.createPair(key, writeNode(document, null, value, format)));
}

function removePair(map: YAMLMap, pair: Pair<unknown>): void {
  const [first, second] = map.items;
  // What stands above the first key may speak of them all.
  if (pair === first && second) passAbove(first.key as Node, second.key as Node);
  map.items.splice(map.items.indexOf(pair as Pair), 1);
}

/** Writes a value into the node that holds its predecessor, and answers the node that holds it now. */
export function writeNode(document: Document, node: unknown, value: unknown, format: Format<unknown>): Node {
  if (Array.isArray(value)) {
    if (isSeq<Node>(node)) return writeList(document, node, value, format.entry ?? data);
  } else if (isRecord(value)) {
    if (isMap(node)) return writeRecord(document, node, value, format);
  } else if (isScalar(node)) {
    setScalar(node, value);
    if (format.prose) node.type = String(value).includes("\n") ? Scalar.BLOCK_LITERAL : Scalar.PLAIN;
    return node;
  }
  // Reading brings the known fields into their order and drops those without a value.
  const created = createDataNode(document, format.read(value) ?? value);
  if (node) setSurroundings(created, surroundingsOf(node));
  return created;
}

/** What stands in the data twice is written twice: an edit of the one must leave the other alone. */
export function createDataNode(document: Document, value: unknown): Node {
  return document.createNode(value, { aliasDuplicateObjects: false });
}

function writeRecord(
  document: Document,
  map: YAMLMap,
  value: Readonly<Record<string, unknown>>,
  { fields, entry = data }: Format<unknown>,
): YAMLMap {
  const keys = Object.keys(fields ?? { ...(map.toJS(document) as object), ...value });
  const pairs = firstByKey(map.items as readonly FoundPair[], nameOfPair);
  for (const key of keys) {
    const next = Object.hasOwn(value, key) ? value[key] : undefined;
    writePair(document, map, [key, pairs.get(key)], next, fields?.[key] ?? entry);
  }
  if (!fields) {
    // The order of keys in free data may mean something, as that of a schema's properties.
    const order = new Map(Object.keys(value).map((key, index) => [key, index]));
    const placeOf = (pair: Pair) => order.get(nameOfPair(pair)) ?? 0;
    map.items.sort((a, b) => placeOf(a) - placeOf(b));
  }
  return map;
}

/** An entry of a list as it stands in the file. */
interface FormerEntry {
  readonly node: Node;
  /** Nothing for one that doesn't read. */
  readonly value: unknown;
}

type NameOf = (value: unknown) => unknown;

function writeList(
  document: Document,
  list: YAMLSeq<Node>,
  values: readonly unknown[],
  format: Format<unknown>,
): YAMLSeq {
  const former = list.items.map((node) => ({ node, value: format.read(node.toJS(document)) }));
  const nameOf: NameOf = (value) => (isRecord(value) ? format.nameOf?.(value) : undefined);
  const matched = areInPlace(former, values, nameOf) ? former : findFormer(former, values, nameOf);
  const items = values.map((value, index) => {
    const item = matched[index];
    if (item && equalData(item.value, value)) return item.node;
    return writeNode(document, item?.node, value, format);
  });
  // What doesn't read isn't among the values, and stays behind its neighbour.
  former.forEach(({ node, value }, index) => {
    if (value === undefined) items.splice(items.indexOf(former[index - 1]?.node as Node) + 1, 0, node);
  });
  list.items = items;
  return list;
}

/** Whether only what the entries say has changed: so it is with most edits, and looking for each would take long. */
function areInPlace(former: readonly FormerEntry[], values: readonly unknown[], nameOf: NameOf): boolean {
  if (former.length !== values.length) return false;
  if (former.length === 1) return former[0]!.value !== undefined;
  const names = new Set(values.map(nameOf));
  return (
    names.size === values.length &&
    !names.has(undefined) &&
    values.every((value, index) => nameOf(value) === nameOf(former[index]!.value))
  );
}

/** For each value the entry that held it, or its predecessor. */
function findFormer(
  former: readonly FormerEntry[],
  values: readonly unknown[],
  nameOf: NameOf,
): readonly (FormerEntry | undefined)[] {
  const free = new Set(former.filter(({ value }) => value !== undefined));
  const take = (found: FormerEntry | undefined) => {
    if (found && free.delete(found)) return found;
    return undefined;
  };
  /** Answers who takes the first free one with a key. Whoever compared all with all would need a minute for a long list. */
  const takeBy = (keyOf: (value: unknown) => unknown) => {
    const groups = new Map<unknown, FormerEntry[]>();
    for (const item of [...free].toReversed()) {
      const key = keyOf(item.value);
      const group = groups.get(key);
      if (group) group.push(item);
      else groups.set(key, [item]);
    }
    return (key: unknown) => {
      const group = groups.get(key) ?? [];
      while (group.length > 0) {
        const found = take(group.pop());
        if (found) return found;
      }
      return undefined;
    };
  };
  // First those that stay as they are, then those with the same name, and last those that took another's place.
  const contentKey = contentKeys();
  const takeSame = takeBy(contentKey);
  const matched = values.map((value, index) => {
    const own = equalData(former[index]?.value, value) ? take(former[index]) : undefined;
    return own ?? takeSame(contentKey(value));
  });
  const takeNamed = takeBy(nameOf);
  values.forEach((value, index) => {
    const name = nameOf(value);
    if (name !== undefined) matched[index] ??= takeNamed(name);
  });
  const names = new Set(values.map(nameOf));
  values.forEach((_, index) => {
    const item = former[index];
    const name = nameOf(item?.value);
    if (name === undefined || !names.has(name)) matched[index] ??= take(item);
  });
  return matched;
}
