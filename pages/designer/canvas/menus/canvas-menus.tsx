/*
 * Wraps the canvas in a single context menu whose items depend on what was clicked: an edge, the
 * pane or a selection. The caller works out the target, while the trigger here remembers the
 * window point of the click, which the pane items need to add or paste there. The items act on the
 * designer store, and those that may take a while run through useAction. Each of them is disabled
 * while the designer is not editable.
 */
import { useReactFlow } from "@xyflow/react";
import { type ComponentProps, type ReactNode, useState } from "react";
import { convertSelectionToSubflow } from "#/pages/designer/blocks/convert-nodes";
import { CommentNodeStore } from "#/pages/designer/core/comments/comment-node-store";
import { duplicateComments } from "#/pages/designer/core/comments/comment-nodes";
import { removeEdges } from "#/pages/designer/core/edits/connect";
import { duplicateNodes } from "#/pages/designer/core/edits/duplicate-nodes";
import type { XYPosition } from "#/pages/designer/core/geometry";
import type { EdgeStore } from "#/pages/designer/core/graph/edge-store";
import { NodeStore } from "#/pages/designer/core/graph/node-store";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { ContextMenu, ContextMenuTrigger } from "#/pages/kit/context-menu";
import { MenuContent, MenuItem } from "#/pages/kit/menu";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { deleteWhenConfirmed } from "../ask-before-deleting";
import { readClipboard } from "../clipboard";
import { useDesigner } from "../designer-context";
import { usePaste } from "../use-paste";
import look from "#/pages/designer/kit/designer-theme.module.css";
import styles from "../surface.module.css";

/** What people have clicked with the right button. */
export type MenuTarget =
  | { readonly kind: "pane" | "selection" }
  | { readonly kind: "edge"; readonly edge: EdgeStore };

interface CanvasContextMenuProps {
  /** Nothing where somebody else has a menu, or nobody. */
  readonly target: MenuTarget | undefined;
  /**
   * Gets the point in window coordinates, which is also what AddNodeMenu takes, so nobody may
   * convert it on the way.
   */
  readonly onAdd: (at: XYPosition) => void;
  readonly children: ReactNode;
}

/** The menus of the canvas itself, around it. */
export function CanvasContextMenu({ target, onAdd, children }: CanvasContextMenuProps) {
  // Only PaneItems use this point. It is set by the same right click that opens the menu, so the
  // zeros are just a start.
  const [at, setAt] = useState<XYPosition>({ x: 0, y: 0 });
  const [isOpen, setOpen] = useState(false);
  // Both conditions must hold: a right click where the target is undefined may set isOpen, but
  // shows no menu.
  return (
    <ContextMenu open={isOpen && target !== undefined} onOpenChange={setOpen}>
      <ContextMenuTrigger
        className={styles.frame}
        onContextMenu={({ clientX, clientY }) => setAt({ x: clientX, y: clientY })}
      >
        {children}
      </ContextMenuTrigger>
      <MenuContent className={look.designer}>
        {target?.kind === "edge" && <EdgeItems edge={target.edge} />}
        {target?.kind === "pane" && <PaneItems at={at} onAdd={() => onAdd(at)} />}
        {target?.kind === "selection" && <SelectionItems />}
      </MenuContent>
    </ContextMenu>
  );
}

/**
 * Takes out the icon class and the label, and hands the rest, such as onClick, danger and
 * disabled, to MenuItem. The icon is hidden from screen readers, so the label has to say it all.
 */
function Item({ icon, label, ...item }: ComponentProps<typeof MenuItem> & { icon: string; label: string }) {
  return (
    <MenuItem {...item}>
      <i className={icon} aria-hidden />
      {label}
    </MenuItem>
  );
}

/**
 * Removes just the edge that was clicked, whatever else is selected.
 */
function EdgeItems({ edge }: { readonly edge: EdgeStore }) {
  const words = useDesignerTexts();
  const designer = useDesigner();
  return (
    <Item
      danger
      icon="i-codicon:trash"
      label={words("nodeActions.delete")}
      disabled={!designer.editable}
      onClick={() => removeEdges(designer, [edge.connection])}
    />
  );
}

/**
 * Adding hands over to the caller, who knows the window point. Pasting needs a place in the flow,
 * so the point is converted at the click, with the view as it is then, and the clipboard is read
 * at that moment, too.
 */
function PaneItems({ at, onAdd }: { readonly at: XYPosition; readonly onAdd: () => void }) {
  const words = useDesignerTexts();
  const { editable } = useDesigner();
  const { screenToFlowPosition } = useReactFlow();
  const paste = usePaste();
  return (
    <>
      <Item icon="i-codicon:add" label={words("contextMenu.addNode")} disabled={!editable} onClick={onAdd} />
      <Item
        icon="i-codicon:clippy"
        label={words("contextMenu.paste")}
        disabled={!editable}
        onClick={() => paste(readClipboard(), screenToFlowPosition(at))}
      />
    </>
  );
}

/**
 * Splits the selection by class, as nodes and comments are duplicated in different ways. Skipping
 * concerns nodes alone, and deletion gets the whole selection, including stores that are neither.
 */
function SelectionItems() {
  const [t, words] = [useTranslate(), useDesignerTexts()];
  const designer = useDesigner();
  const { run } = useAction();
  const selected = useValue(designer.selected$);
  const nodes = selected.filter((store) => store instanceof NodeStore);
  const comments = selected.filter((store) => store instanceof CommentNodeStore);
  // True only if all nodes are skipped. With two of three skipped it is false, so the item offers
  // to skip and a click sets all three to true. Once all three are, it offers the opposite and
  // sets undefined, not false. For no nodes it would be true as well, but the item is then left
  // out.
  const areSkipped = nodes.every(({ meta }) => meta.manifest.$.ignore.peek());
  const { editable } = designer;
  return (
    <>
      <Item
        icon="i-codicon:copy"
        label={words("nodeActions.duplicate")}
        disabled={!editable}
        onClick={() =>
          void run(async () => {
            await duplicateNodes(
              designer,
              nodes.map(({ nodeId }) => nodeId),
            );
            // Reached only after the nodes have been duplicated, so a failure there leaves the
            // comments alone. The list is the one from the render in which people clicked,
            // whatever the duplicating has done to the selection since.
            designer.goOnWith(duplicateComments(designer, comments), { keepOthers: true });
          })
        }
      />
      {nodes.length > 0 && (
        <Item
          icon={areSkipped ? "i-codicon:check" : "i-codicon:circle-slash"}
          label={words(areSkipped ? "nodeActions.skipDisableAll" : "nodeActions.skipEnableAll")}
          disabled={!editable}
          onClick={() =>
            nodes.forEach(({ meta }) => meta.manifest.$$.ignore.set(areSkipped ? undefined : true))
          }
        />
      )}
      {nodes.length > 0 && designer.flow.manifestType === "flow" && (
        <Item
          icon="i-codicon:package"
          label={words("contextMenu.convertToSubflowBlock")}
          disabled={!editable}
          onClick={() =>
            void run(() => convertSelectionToSubflow(designer), {
              // Puts the error into the message. The item itself appears only in a flow, not in a
              // subflow, and only if at least one node is selected; comments alone do not bring it
              // up.
              failed: (error) => t("flowDesigner.convertToSubflowFailed", { error }),
            })
          }
        />
      )}
      <Item
        danger
        icon="i-codicon:trash"
        label={words("nodeActions.delete")}
        disabled={!editable}
        onClick={() => void deleteWhenConfirmed(designer, words, selected)}
      />
    </>
  );
}
