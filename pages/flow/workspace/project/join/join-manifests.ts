import { parse, parseDocument } from "yaml";
import { equalData } from "#/base/equality";
import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";

type Item = Readonly<Record<string, unknown>>;

/**
 * Joins what two have changed in one manifest at the same time: what only one of them has changed is taken from that one.
 * Where both have changed the same, or where a text can't be read, ours stays.
 */
export function joinManifests(former: string, ours: string, theirs: string): string {
  const document = parseDocument(ours);
  try {
    const data: unknown = document.toJS();
    const joined = join(parse(former), data, parse(theirs));
    if (!isRecord(data) || !isRecord(joined)) return ours;
    for (const key of new Set([...Object.keys(data), ...Object.keys(joined)])) {
      if (joined[key] === undefined) document.delete(key);
      else if (!equalData(joined[key], data[key])) document.set(key, joined[key]);
    }
    return document.toString();
  } catch {
    return ours;
  }
}

/** The same for a layout, or the texts of a package in one language. */
export function joinJson(former: string, ours: string, theirs: string): string {
  const data = tryParseJson(ours);
  const joined = join(tryParseJson(former), data, tryParseJson(theirs));
  if (!isRecord(joined) || equalData(joined, data)) return ours;
  return JSON.stringify(joined, undefined, 2);
}

function join(former: unknown, ours: unknown, theirs: unknown): unknown {
  if (equalData(ours, former)) return theirs;
  if (equalData(theirs, former)) return ours;
  if (isRecord(ours) && isRecord(theirs)) {
    return Object.fromEntries(
      joinEntries(
        new Map(isRecord(former) ? Object.entries(former) : []),
        new Map(Object.entries(ours)),
        new Map(Object.entries(theirs)),
      ),
    );
  }
  const [formerItems, ourItems, theirItems] = [former ?? [], ours, theirs].map(itemsById);
  if (!formerItems || !ourItems || !theirItems) return ours;
  return [...joinEntries(formerItems, ourItems, theirItems).values()];
}

function joinEntries(
  former: ReadonlyMap<string, unknown>,
  ours: ReadonlyMap<string, unknown>,
  theirs: ReadonlyMap<string, unknown>,
): Map<string, unknown> {
  const keys = [...new Set([...ours.keys(), ...theirs.keys()])];
  const joined = keys.map((key) => [key, join(former.get(key), ours.get(key), theirs.get(key))] as const);
  return new Map(joined.filter(([, value]) => value !== undefined));
}

/** Nodes and handles have names of their own. Nothing for any other list. */
function itemsById(list: unknown): ReadonlyMap<string, Item> | undefined {
  if (!Array.isArray(list)) return undefined;
  const items = new Map<string, Item>();
  for (const item of list as readonly unknown[]) {
    const id = isRecord(item) ? (item["node_id"] ?? item["handle"]) : undefined;
    if (typeof id !== "string" || items.has(id)) return undefined;
    items.set(id, item as Item);
  }
  return items;
}
