/*
 * Draws one block as a row that can be opened, dragged, renamed, copied, marked and removed. Flags
 * and removal are written to the manifest or the project, and the row redraws from the cells it
 * reads. A drag starts with the block's manifest path; the row on which it ends parses that path
 * and asks `moveBlock` for the new order. The menu button and the context menu offer the same
 * items.
 */
import clsx from "clsx";
import { type DragEvent, useState } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { duplicateManifest } from "#/pages/designer/blocks/block-edits";
import { getDragData, setDragData } from "#/pages/designer/canvas/drag-data";
import { parseManifestPath } from "#/pages/flow/model/identifiers";
import type { SubflowBlockMeta } from "#/pages/flow/model/package/subflow-block-meta";
import { confirmAction } from "#/pages/kit/confirmation";
import { ContextMenu, ContextMenuTrigger } from "#/pages/kit/context-menu";
import { IconButton } from "#/pages/kit/icon-button";
import { DesignerIcon } from "#/pages/kit/icons/designer-icon";
import { ListRow } from "#/pages/kit/list-row";
import { Menu, MenuContent, MenuItem, MenuTrigger } from "#/pages/kit/menu";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { OpenIde } from "../open-ide";
import { BlockDialog } from "./block-dialog";
import { copyNameOf, fullNameOf, moveBlock, usersOf } from "./listed-blocks";
import styles from "./block-explorer.module.css";

interface BlockRowProps {
  readonly block: SubflowBlockMeta;
  readonly open: OpenIde;
  /**
   * A click on the current row does nothing, so the block isn't opened a second time.
   */
  readonly current: boolean;
}

export function BlockRow({ block, open, current }: BlockRowProps) {
  const t = useTranslate();
  const { ide, project } = open;
  const { manifestName: name, manifestPath: path, manifest } = block;
  // A block without a title shows its name here, and the name stands again in the small text
  // beside it.
  const title = shownLine(useValue(block.$.title) ?? name);
  const icon = useValue(block.$.icon);
  // A flag that the manifest leaves out counts as false, so the first toggle writes true.
  const isPrivate = useValue(manifest.$$.private) ?? false;
  const isLongRunning = useValue(manifest.$$.long_running) ?? false;
  // The menu, F2 and a double click all set this, and the dialog gets the block, unlike the
  // explorer's dialog for a new one.
  const [isNaming, setIsNaming] = useState(false);
  const [isTarget, setIsTarget] = useState(false);
  const { run } = useAction();

  // Asks before it removes anything. The flows that use the block are gathered when the question
  // is put, and with none of them `flows` is an empty text, which leaves the question without a
  // consequence.
  function remove(): void {
    const flows = usersOf(project, block).map(fullNameOf).join(", ");
    const question = {
      title: t("explorers.sharedBlock.removeConfirm.title"),
      object: t("explorers.sharedBlock.removeConfirm.message", { blockName: name }),
      consequence: flows && t("explorers.sharedBlock.removeConfirm.blockInFlows", { flows }),
      action: t("explorers.sharedBlock.remove"),
      danger: true,
    };
    // Both steps wait for the user's consent. Closing the path as well keeps the editor from
    // staying on a manifest that is gone.
    void confirmAction(question, () => {
      project.editor.remove(block);
      ide.closeResource(path);
    });
  }

  /** A block that is dropped here comes before or after this one. */
  const draggedBlock = ({ dataTransfer }: DragEvent) => getDragData(dataTransfer)?.type === "block";
  // Makes the row a place to drop blocks on. `isTarget` marks it while a block hovers, and leaving
  // or dropping clears the mark.
  const dropping = {
    onDragOver(event: DragEvent) {
      if (!draggedBlock(event)) return;
      // Browsers allow a drop only where the drag-over event is cancelled. Returning earlier for
      // other drags leaves them refused here.
      event.preventDefault();
      setIsTarget(true);
    },
    onDragLeave: () => setIsTarget(false),
    onDrop(event: DragEvent) {
      setIsTarget(false);
      const dragged = parseManifestPath(getDragData(event.dataTransfer)?.data ?? "");
      // The dragged block takes this row's index, so it lands before the row when it comes from
      // below and after it when it comes from above. With brew, pour, serve, dropping brew on
      // serve takes index 2 and gives pour, serve, brew. A name that isn't in the list changes
      // nothing.
      if (dragged) moveBlock(project, dragged.name, name);
    },
  };

  // One element serves both menus below, so an item added here appears in each of them.
  const items = (
    <MenuContent align="end">
      <MenuItem onClick={() => setIsNaming(true)}>
        <i className="i-hugeicons:edit-02" aria-hidden />
        {t("webIde.rename")}
      </MenuItem>
      <MenuItem
        onClick={() => void run(() => duplicateManifest({ ide, project }, block, copyNameOf(project, block)))}
      >
        <i className="i-hugeicons:copy-01" aria-hidden />
        {t("explorers.sharedBlock.copy")}
      </MenuItem>
      <MenuItem onClick={() => manifest.$$.private.set(!isPrivate)}>
        <i className={isPrivate ? "i-hugeicons:view" : "i-hugeicons:view-off"} aria-hidden />
        {t(isPrivate ? "explorers.sharedBlock.markPublic" : "explorers.sharedBlock.markPrivate")}
      </MenuItem>
      <MenuItem onClick={() => manifest.$$.long_running.set(!isLongRunning)}>
        <i className="i-hugeicons:timer-02" aria-hidden />
        {t(
          isLongRunning
            ? "explorers.sharedBlock.markNonLongRunning"
            : "explorers.sharedBlock.markLongRunning",
        )}
      </MenuItem>
      <MenuItem danger onClick={remove}>
        <i className="i-hugeicons:delete-02" aria-hidden />
        {t("explorers.sharedBlock.remove")}
      </MenuItem>
    </MenuContent>
  );

  return (
    <ContextMenu>
      <ContextMenuTrigger {...dropping}>
        <ListRow
          draggable
          className={clsx(styles.block, isTarget && styles.target)}
          current={current}
          icon={
            <DesignerIcon src={icon} fallback={<i className="i-carbon:3d-curve-auto-colon" aria-hidden />} />
          }
          onDragStart={({ dataTransfer }) => setDragData(dataTransfer, { type: "block", data: path })}
          onClick={() => current || void ide.openResource(path)}
          onKeyDown={({ key }) => key === "F2" && setIsNaming(true)}
          onDoubleClick={() => setIsNaming(true)}
          actions={
            <Menu>
              <MenuTrigger
                render={<IconButton icon="i-hugeicons:more-horizontal" label={title} tooltip={false} />}
              />
              {items}
            </Menu>
          }
        >
          {title}
          {isPrivate && <i className={clsx("i-hugeicons:view-off", styles.mark)} aria-hidden />}
          {isLongRunning && <i className={clsx("i-hugeicons:timer-02", styles.mark)} aria-hidden />}
          <small>{shownLine(name)}</small>
        </ListRow>
      </ContextMenuTrigger>
      {items}
      {isNaming && <BlockDialog open={open} block={block} onClose={() => setIsNaming(false)} />}
    </ContextMenu>
  );
}
