import type { ReactNode } from "react";
import { designerClasses } from "#/pages/designer/core/page-markers";
import look from "#/pages/designer/kit/designer-theme.module.css";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { Menu, MenuContent, MenuTrigger } from "#/pages/kit/menu";
import styles from "./node-head.module.css";

/** The button in the head of what stands on the canvas, with all that people can do with it behind it. */
export function HeadMenu({ children }: { readonly children: ReactNode }) {
  const t = useDesignerTexts();
  return (
    <Menu>
      <MenuTrigger
        className={`${styles.button} ${designerClasses.noDrag}`}
        aria-label={t("nodeActions.more")}
      >
        <i className="i-codicon:ellipsis" aria-hidden />
      </MenuTrigger>
      <MenuContent className={look.designer}>{children}</MenuContent>
    </Menu>
  );
}
