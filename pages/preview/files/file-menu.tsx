/*
 * Wraps whatever shows a file in a context menu with the actions that useFileActions gives for it.
 */
import type { ReactNode } from "react";
import { ContextMenu, ContextMenuTrigger } from "#/pages/kit/context-menu";
import { MenuContent, MenuItem } from "#/pages/kit/menu";
import { type FilePlace, useFileActions } from "./use-file-actions";

/** Gives what shows a file its menu. */
export function FileMenu({ children, ...file }: FilePlace & { readonly children: ReactNode }) {
  // Unlike FileButtons, the menu lists every action, also those marked isOnlyInMenu, and disables
  // one while it is busy.
  const actions = useFileActions(file);
  return (
    <ContextMenu>
      <ContextMenuTrigger style={{ display: "contents" }}>{children}</ContextMenuTrigger>
      <MenuContent>
        {actions.map(({ label, icon, isBusy, run }) => (
          <MenuItem key={label} disabled={isBusy} onClick={run}>
            <i className={icon} aria-hidden />
            {label}
          </MenuItem>
        ))}
      </MenuContent>
    </ContextMenu>
  );
}
