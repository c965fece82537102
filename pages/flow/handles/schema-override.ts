import { isRecord } from "#/base/is-record";
import type { JsonSchema } from "../model/handle-definition";
import { isSamePath, readPath, type SchemaPath, storedPath } from "./schema-path";

/** What a node chooses for a position that the handle's schema leaves open. Manifests hold a list of them. */
export interface SchemaOverride {
  /** The type of the value. */
  readonly schema?: JsonSchema;
  /** `selected` is the chosen one of several types. */
  readonly "ui:options"?: Readonly<Record<string, unknown>>;
}

export function overrideAt(entries: readonly unknown[], path: SchemaPath): SchemaOverride | undefined {
  return entries[indexAt(entries, path)] as SchemaOverride | undefined;
}

/** Sets what is chosen for a position, or nothing. */
export function withOverride(
  entries: readonly unknown[],
  path: SchemaPath,
  override: SchemaOverride | undefined,
  /** Where a new one stands. */
  newIndex = entries.length,
): readonly unknown[] {
  const found = indexAt(entries, path);
  const entry = override && { ...override, path: storedPath(path) };
  return entries.toSpliced(found < 0 ? newIndex : found, found < 0 ? 0 : 1, ...(entry ? [entry] : []));
}

/** The fields that a node has added to an object, in their order, each with its place in the list. */
export function fieldsAddedTo(
  entries: readonly unknown[],
  object: SchemaPath,
): readonly { readonly name: string; readonly index: number }[] {
  return entries.flatMap((entry, index) => {
    const path = isRecord(entry) && readPath(entry.path);
    const name = path && path.length === object.length + 1 && path.at(-1);
    return typeof name === "string" && isSamePath((path as SchemaPath).slice(0, -1), object)
      ? { name, index }
      : [];
  });
}

function indexAt(entries: readonly unknown[], path: SchemaPath): number {
  return entries.findIndex((entry) => {
    const own = isRecord(entry) && readPath(entry.path);
    return own && isSamePath(own, path);
  });
}
