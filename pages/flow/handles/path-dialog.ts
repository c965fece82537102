import { offeredFiltersOf } from "../model/file-filter";
import type { JsonSchema } from "../model/handle-definition";
import { type FileFilter, uiOptionsOf } from "../model/ui-options";

/** The types of files that a dialog offers for a handle; nothing leaves that to the dialog. */
export function dialogFilters(schema: JsonSchema): readonly FileFilter[] | undefined {
  const all = { name: "All Files", extensions: ["*"] };
  const { excludeAll } = uiOptionsOf(schema);
  const filters = [...(excludeAll ? [] : [all]), ...offeredFiltersOf(schema)];
  return filters.length > 0 ? filters : undefined;
}

/** A path as a narrow field shows it: a long one by its last name. */
export function shortPath(path: string): string {
  const names = path.split("/");
  return names.length > 2 ? names.at(-1)! : path;
}
