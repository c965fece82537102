/*
 * Shows a button and, once it has been used, a menu at it with whatever children the caller gives.
 */
import type { ReactNode } from "react";
import { designerClasses } from "#/pages/designer/core/page-markers";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useMenuOpener } from "#/pages/designer/kit/use-menu-opener";
import { Menu, MenuContent } from "#/pages/kit/menu";
import look from "#/pages/designer/kit/designer-theme.module.css";
import styles from "./node-head.module.css";

/** The button in the head of what stands on the canvas, with all that people can do with it behind it. */
export function HeadMenu({ children }: { readonly children: ReactNode }) {
  const words = useDesignerTexts();
  // The anchor is also the state: the menu exists only while there is one, and is open from the
  // start. When it closes, the focus returns to the anchor. The children aren't mounted before
  // that either, so they cost nothing while the menu is shut.
  const { anchor, opener, onOpenChange } = useMenuOpener();
  return (
    <>
      <button
        type="button"
        className={`${styles.button} ${designerClasses.noDrag}`}
        aria-label={words("nodeActions.more")}
        {...opener}
      >
        <i className="i-codicon:ellipsis" aria-hidden />
      </button>
      {anchor && (
        <Menu open onOpenChange={onOpenChange}>
          <MenuContent anchor={anchor} finalFocus={() => anchor} className={look.designer}>
            {children}
          </MenuContent>
        </Menu>
      )}
    </>
  );
}
