import { fieldsOf } from "#/base/read-fields";
import type { JsonSchema } from "../model/handle-definition";

type Entries<T> = readonly (readonly [string, T])[];

/** The fields that a schema declares, with the schema of each. */
export function propertiesOf(schema: JsonSchema | undefined): Readonly<Record<string, JsonSchema>> {
  return fieldsOf(schema?.properties) as Readonly<Record<string, JsonSchema>>;
}

/** Declares a field after another one, of the same type, or as the first, of any. */
export function addProperty(schema: JsonSchema | undefined, name: string, after?: string): JsonSchema {
  const entries = Object.entries(propertiesOf(schema));
  const index = entries.findIndex(([key]) => key === after) + 1;
  return withProperties(schema, entries.toSpliced(index, 0, [name, entries[index - 1]?.[1] ?? {}]));
}

export function renameProperty(schema: JsonSchema | undefined, name: string, newName: string): JsonSchema {
  return withProperties(schema, renameKey(propertiesOf(schema), name, newName));
}

export function removeProperty(schema: JsonSchema | undefined, name: string): JsonSchema {
  return withProperties(schema, withoutKey(propertiesOf(schema), name));
}

/** Changes the schema of a field that is declared, and declares none. */
export function setProperty(schema: JsonSchema | undefined, name: string, property: JsonSchema): JsonSchema {
  const entries = Object.entries(propertiesOf(schema));
  return withProperties(
    schema,
    entries.map(([key, value]) => [key, key === name ? property : value]),
  );
}

function withProperties(schema: JsonSchema | undefined, properties: Entries<JsonSchema>): JsonSchema {
  return { ...schema, properties: Object.fromEntries(properties) };
}

/** The entries of a record with another name for one of them, in the same place. */
export function renameKey<T>(record: Readonly<Record<string, T>>, name: string, newName: string): Entries<T> {
  return Object.entries(record).map(([key, value]) => [key === name ? newName : key, value]);
}

export function withoutKey<T>(record: Readonly<Record<string, T>>, name: string): Entries<T> {
  return Object.entries(record).filter(([key]) => key !== name);
}
