import { editActions } from "#/contracts/host/edit-actions";
import applicationMenuTexts from "#/texts/source/tables/application-menu";
import { tableTranslate } from "#/texts/table-translate";
import { editMenu } from "./edit-menu";
import { type ApplicationAction, type Menu, type ShellApp } from "./shell/shell";

const ownItems = [["about"], ["services"], ["hide", "hideOthers", "unhide"], ["quit"]] as const;
const viewItems = [["reload"], ["resetZoom", "zoomIn", "zoomOut"], ["togglefullscreen"]] as const;
const windowItems = [["minimize", "close"]] as const;
/** Nobody but who works on the program looks into its pages. */
const developerItems = [["toggleDevTools"]] as const;

/** "+" needs the Shift key on most keyboards, "-" doesn't. */
const zoomInUnshifted = {
  role: "zoomIn",
  label: "",
  accelerator: "CommandOrControl+=",
  visible: false,
} as const;

/** The application's menus. Only macOS shows them; elsewhere one has their keys. */
export function applicationMenus(
  { platform, packaged }: Pick<ShellApp, "platform" | "packaged">,
  locale: string,
): Menu[] {
  const t = tableTranslate(applicationMenuTexts, locale);
  const menu = (label: string, groups: readonly (readonly ApplicationAction[])[]): Menu => ({
    label,
    items: groups.flatMap((group, index) => [
      ...(index > 0 ? [{ type: "separator" } as const] : []),
      ...group.flatMap((role) => [{ role, label: t(role) }, ...(role === "zoomIn" ? [zoomInUnshifted] : [])]),
    ]),
  });
  return [
    ...(platform === "darwin" ? [menu("ZAVIK AI", ownItems)] : []),
    { label: t("edit"), items: editMenu(new Set(editActions), locale) },
    menu(t("view"), packaged ? viewItems : [...viewItems, ...developerItems]),
    menu(t("window"), windowItems),
  ];
}
