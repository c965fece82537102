import type { ReactNode } from "react";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { designerClasses } from "#/pages/designer/core/page-markers";
import look from "#/pages/designer/kit/designer-theme.module.css";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { ContextMenu, ContextMenuTrigger } from "#/pages/kit/context-menu";
import { Menu, MenuContent, MenuItem, MenuTrigger } from "#/pages/kit/menu";
import { nodeActions } from "./node-actions";
import styles from "./node-head.module.css";
import { useNodeOperations } from "./use-node-operations";

/** All that people can do with a node, behind a button of its head. */
export function NodeMenu({ node }: { readonly node: NodeStore }) {
  const t = useDesignerTexts();
  return (
    <Menu>
      <MenuTrigger
        className={`${styles.button} ${designerClasses.noDrag}`}
        aria-label={t("nodeActions.more")}
      >
        <i className="i-codicon:ellipsis" aria-hidden />
      </MenuTrigger>
      <MenuContent className={look.designer}>
        <NodeMenuItems node={node} />
      </MenuContent>
    </Menu>
  );
}

/** The same at the pointer, for a right click. */
export function NodeContextMenu({
  node,
  children,
}: {
  readonly node: NodeStore;
  readonly children: ReactNode;
}) {
  return (
    <ContextMenu>
      <ContextMenuTrigger className={styles.title}>{children}</ContextMenuTrigger>
      <MenuContent className={look.designer}>
        <NodeMenuItems node={node} />
      </MenuContent>
    </ContextMenu>
  );
}

function NodeMenuItems({ node }: { readonly node: NodeStore }) {
  const t = useDesignerTexts();
  const operations = useNodeOperations(node);
  return nodeActions(t, node, operations).map(({ key, label, icon, danger, onClick }) => (
    <MenuItem key={key} danger={danger} onClick={() => void onClick()}>
      <i className={icon} aria-hidden />
      {label}
    </MenuItem>
  ));
}
