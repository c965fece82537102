import type { JsonSchema } from "./handle-definition";
import { type FileFilter, uiOptionsOf } from "./ui-options";

/** Far more kinds of files, and endings of all of them, than people look through. A dialog compares each file with them. */
const most = { filters: 100, extensions: 500 };

/** The first of them, for those who choose a file. */
export function offeredFiltersOf(schema: JsonSchema | undefined): readonly FileFilter[] {
  let room = most.extensions;
  const { filters = [] } = uiOptionsOf(schema);
  return filters.slice(0, most.filters).map(({ name, extensions }) => {
    const offered = extensions.slice(0, room);
    room -= offered.length;
    return { name, extensions: offered };
  });
}

/** Reads "jpg, png", as people write it. */
export function splitExtensions(text: string): readonly string[] {
  return text.split(",").flatMap((extension) => extension.trim() || []);
}
