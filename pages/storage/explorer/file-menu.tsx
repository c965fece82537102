/*
 * Draws the content of the context menu from what is chosen at the moment. File actions are
 * reported to the owner through onAct, while the two folder items call the store directly. The two
 * groups don't meet: for an empty choice offeredActions answers an empty list, and only then are
 * the folder items drawn.
 */
import { MenuContent, MenuItem } from "#/pages/kit/menu";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { ExplorerStore } from "./explorer-store";
import { type FileAction, fileActions, offeredActions } from "./file-actions";

interface FileMenuProps {
  readonly store: ExplorerStore;
  readonly onAct: (action: FileAction) => void;
}

/** What can be done with the chosen files, or with the folder when none is chosen. */
export function FileMenu({ store, onAct }: FileMenuProps) {
  const t = useTranslate();
  // Read as a live value, so the items follow the selection. The map's values are spread because
  // offeredActions needs an array.
  const chosen = [...useValue(store.selectedFileMap.$).values()];
  return (
    <MenuContent>
      {offeredActions(chosen, store).map((action) => (
        <MenuItem key={action} danger={action === "delete"} onClick={() => onAct(action)}>
          <i className={fileActions[action].icon} />
          {t(fileActions[action].label)}
        </MenuItem>
      ))}
      {chosen.length === 0 && (
        <>
          <MenuItem onClick={() => store.startNewDirectory(t("storage.nav-new-folder"))}>
            <i className="i-hugeicons:folder-add" />
            {t("storage.nav-new-folder")}
          </MenuItem>
          <MenuItem onClick={() => void store.refreshDirectory()}>
            <i className="i-hugeicons:refresh" />
            {t("storage.nav-refresh")}
          </MenuItem>
        </>
      )}
    </MenuContent>
  );
}
