import { fieldsOf, listOf } from "#/base/read-fields";
import type { JsonSchema } from "./handle-definition";

/** A type of files that a dialog offers. */
export interface FileFilter {
  readonly name: string;
  readonly extensions: readonly string[];
}

/** Those of a schema that can be read. */
export function fileFiltersOf(schema: JsonSchema | undefined): readonly FileFilter[] {
  return listOf(fieldsOf(schema?.["ui:options"]).filters).filter(isFileFilter);
}

/** Far more kinds of files, and endings of all of them, than people look through. A dialog compares each file with them. */
const most = { filters: 100, extensions: 500 };

/** The first of them, for those who choose a file. */
export function offeredFiltersOf(schema: JsonSchema | undefined): readonly FileFilter[] {
  let room = most.extensions;
  return fileFiltersOf(schema)
    .slice(0, most.filters)
    .map(({ name, extensions }) => {
      const offered = extensions.slice(0, room);
      room -= offered.length;
      return { name, extensions: offered };
    });
}

export function withFileFilters(schema: JsonSchema, filters: readonly FileFilter[]): JsonSchema {
  return { ...schema, "ui:options": { ...fieldsOf(schema["ui:options"]), filters } };
}

/** Reads "jpg, png", as people write it. */
export function splitExtensions(text: string): readonly string[] {
  return text.split(",").flatMap((extension) => extension.trim() || []);
}

function isFileFilter(filter: unknown): filter is FileFilter {
  const { name, extensions } = fieldsOf(filter);
  const areTexts = listOf(extensions).every((extension) => typeof extension === "string");
  return typeof name === "string" && Array.isArray(extensions) && areTexts;
}
