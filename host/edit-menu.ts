import type { EditAction } from "#/contracts/host/edit-actions";
import editMenuTexts from "#/texts/source/tables/edit-menu";
import { tableTranslate } from "#/texts/table-translate";
import type { MenuItem } from "./shell/shell";

const groups = [["undo", "redo"], ["cut", "copy", "paste", "delete"], ["selectAll"]] as const;

/** The menu over an editable element, with what can be done there enabled. */
export function editMenu(possible: ReadonlySet<EditAction>, locale: string): MenuItem[] {
  const t = tableTranslate(editMenuTexts, locale);
  return groups.flatMap((group, index) => [
    ...(index > 0 ? [{ type: "separator" } as const] : []),
    ...group.map((role) => ({ role, label: t(role), enabled: possible.has(role) })),
  ]);
}
