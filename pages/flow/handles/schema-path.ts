import { tryParseJson } from "#/base/json";

type PathKey = string | number;

/** Leads to a position in a handle's value: through fields by their names, through lists by numbers. */
export type SchemaPath = readonly PathKey[];

/** The path as one text, under which a section keeps what is folded and how high it is. */
export function textOfPath(path: SchemaPath): string {
  return JSON.stringify(path);
}

export function pathOfText(text: string): SchemaPath | undefined {
  const path = tryParseJson(text);
  return Array.isArray(path) ? readPath(path) : undefined;
}

/** Manifests hold the keys as a list, a single one alone, and none for the whole value. */
export function readPath(stored: unknown): SchemaPath | undefined {
  const keys: readonly unknown[] = Array.isArray(stored) ? stored : stored == null ? [] : [stored];
  const isPath = keys.every((key) => typeof key === "string" || typeof key === "number");
  return isPath ? (keys as SchemaPath) : undefined;
}

export function storedPath(path: SchemaPath): unknown {
  return path.length > 1 ? path : path[0];
}

/** Tells whether a path leads to a position or to one below it. */
export function isWithin(path: SchemaPath, position: SchemaPath): boolean {
  return position.every((key, index) => path[index] === key);
}
