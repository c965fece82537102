import type { ReactNode } from "react";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { ContextMenu, ContextMenuTrigger } from "#/pages/kit/context-menu";
import { MenuContent, MenuItem, Submenu } from "#/pages/kit/menu";
import { HeadMenu } from "./head-menu";
import { type NodeAction, nodeActions } from "./node-actions";
import { useNodeOperations } from "./use-node-operations";
import look from "#/pages/designer/kit/designer-theme.module.css";
import styles from "./node-head.module.css";

interface NodeMenuProps {
  readonly node: NodeStore;
  /** For a node with a script of its own. */
  readonly onConvert: (() => void) | undefined;
}

/** All that people can do with a node, behind a button of its head. */
export function NodeMenu(props: NodeMenuProps) {
  return (
    <HeadMenu>
      <NodeMenuItems {...props} />
    </HeadMenu>
  );
}

/** The same at the pointer, for a right click. */
export function NodeContextMenu({ children, ...props }: NodeMenuProps & { readonly children: ReactNode }) {
  return <TitleContextMenu items={<NodeMenuItems {...props} />}>{children}</TitleContextMenu>;
}

interface TitleContextMenuProps {
  readonly items: ReactNode;
  readonly children: ReactNode;
}

/** The title of something on the canvas, with its menu at the pointer. */
export function TitleContextMenu({ items, children }: TitleContextMenuProps) {
  return (
    <ContextMenu>
      <ContextMenuTrigger className={styles.title}>{children}</ContextMenuTrigger>
      <MenuContent className={look.designer}>{items}</MenuContent>
    </ContextMenu>
  );
}

function NodeMenuItems({ node, onConvert }: NodeMenuProps) {
  const words = useDesignerTexts();
  const operations = useNodeOperations(node);
  const actions = nodeActions(words, node, {
    ...operations,
    ...(onConvert && { convertToBlock: onConvert }),
  });
  return <ActionItems actions={actions} />;
}

/** Actions as the items of a menu. */
export function ActionItems({ actions }: { readonly actions: readonly NodeAction[] }) {
  return actions.map(({ key, label, icon, danger, onClick, choices }) => {
    const content = (
      <>
        <i className={icon} aria-hidden />
        {label}
      </>
    );
    return choices ? (
      <Submenu key={key} label={content} className={look.designer!}>
        <ActionItems actions={choices} />
      </Submenu>
    ) : (
      <MenuItem key={key} danger={danger} onClick={() => void onClick?.()}>
        {content}
      </MenuItem>
    );
  });
}
