import { isRecord } from "#/base/is-record";
import { isWithin, pathOfText, readPath, type SchemaPath, storedPath, textOfPath } from "./schema-path";

/**
 * Where what belongs to a position goes when fields and items are edited: to one place, to two when it is copied, to none
 * when it is removed.
 */
export type PathChange = (path: SchemaPath) => readonly SchemaPath[];

/** Changes one key of all paths that lead below a position: the key that follows the position's own. */
function changeKeys<Key extends string | number>(
  position: SchemaPath,
  type: "string" | "number",
  change: (key: Key, path: SchemaPath) => readonly Key[],
): PathChange {
  return (path) => {
    const key = path[position.length];
    if (typeof key !== type || !isWithin(path, position)) return [path];
    return change(key as Key, path).map((next) => (next === key ? path : path.with(position.length, next)));
  };
}

export function renameFieldPaths(object: SchemaPath, name: string, newName: string): PathChange {
  // What is left of a former field must not come back to life in the new one.
  return changeKeys<string>(object, "string", (key) =>
    key === name ? [newName] : key === newName ? [] : [key],
  );
}

export function removeFieldPaths(object: SchemaPath, name: string): PathChange {
  return changeKeys<string>(object, "string", (key) => (key === name ? [] : [key]));
}

/**
 * Makes room for a new item at an index. With `copies`, the item before it leaves a copy there: not of what belongs to
 * items of its own, since a new list has none.
 */
export function insertItemPaths(list: SchemaPath, index: number, copies = false): PathChange {
  return changeKeys<number>(list, "number", (key, path) => {
    if (key >= index) return [key + 1];
    const isCopied = copies && key === index - 1;
    const isInList = path.slice(list.length + 1).some((next) => typeof next === "number");
    return isCopied && !isInList ? [key, index] : [key];
  });
}

export function removeItemPaths(list: SchemaPath, index: number): PathChange {
  return changeKeys<number>(list, "number", (key) => {
    if (key === index) return [];
    return [key > index ? key - 1 : key];
  });
}

/** Removes all that lies below a position; with `itself`, what belongs to the position too. */
export function clearPaths(position: SchemaPath, itself = false): PathChange {
  return (path) => (isWithin(path, position) && (itself || path.length > position.length) ? [] : [path]);
}

/** Applies a change to entries with a `path`. Those that have none, or one that can't be read, stay as they are. */
export function changeEntryPaths(entries: readonly unknown[], change: PathChange): readonly unknown[] {
  return entries.flatMap((entry) => {
    const path = isRecord(entry) && readPath(entry.path);
    if (!path) return [entry];
    return change(path).map((next) => (next === path ? entry : { ...entry, path: storedPath(next) }));
  });
}

/** What a section remembers of positions, by the texts of their paths. */
export type PathRecord<T> = Readonly<Record<string, T>>;

export function changeRecordPaths<T>(record: PathRecord<T>, change: PathChange): PathRecord<T> {
  const entries = Object.entries(record).flatMap(([text, value]) => {
    const path = pathOfText(text);
    return path ? change(path).map((next) => [textOfPath(next), value] as const) : [];
  });
  return Object.fromEntries(entries);
}
