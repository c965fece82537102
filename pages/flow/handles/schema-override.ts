import { emptyFrozenArray } from "#/base/empty-frozen-array";
import { firstByKey } from "#/base/first-by-key";
import { groupBy } from "#/base/group-by";
import { isRecord } from "#/base/is-record";
import { oncePerObject } from "#/base/once-per-object";
import type { JsonSchema } from "../model/handle-definition";
import { readPath, type SchemaPath, storedPath, textOfPath } from "./schema-path";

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

interface AddedField {
  readonly name: string;
  readonly index: number;
}

/** The fields that a node has added to an object, in their order, each with its place in the list. */
export function fieldsAddedTo(entries: readonly unknown[], object: SchemaPath): readonly AddedField[] {
  return placesIn(entries).fields.get(textOfPath(object)) ?? emptyFrozenArray;
}

function indexAt(entries: readonly unknown[], path: SchemaPath): number {
  return placesIn(entries).entries.get(textOfPath(path))?.index ?? -1;
}

/** By the texts of paths: each of thousands of items looks for its own entry. */
const placesIn = oncePerObject((entries: readonly unknown[]) => {
  const placed = entries.flatMap((entry, index) => {
    const path = isRecord(entry) && readPath(entry.path);
    return path ? { path, index } : [];
  });
  const fields = placed.flatMap(({ path, index }) => {
    const name = path.at(-1);
    return typeof name === "string" ? { name, index, object: textOfPath(path.slice(0, -1)) } : [];
  });
  return {
    entries: firstByKey(placed, ({ path }) => textOfPath(path)),
    fields: groupBy(fields, ({ object }) => object),
  };
});
