/*
 * Shows a searchable menu of blocks at a point of the window and puts the picked one into the
 * flow. A pick closes the menu first. Registry items then go through fetchAndAdd, which tells
 * people about a long wait, and all others go straight to add. Both ways end in add, which turns
 * the window point into a flow position, creates the node and, where a loose wire was given,
 * connects the two.
 */
import { useReactFlow } from "@xyflow/react";
import { useCallback, useMemo } from "react";
import { addNode } from "#/pages/designer/core/add-node/add-node";
import { buildAddNodeMenu, buildRegistryMenu } from "#/pages/designer/core/add-node/add-node-menu";
import type { QuickPickItem } from "#/pages/designer/core/add-node/quick-pick-item";
import { connectNewNode } from "#/pages/designer/core/edits/connect-new-node";
import type { XYPosition } from "#/pages/designer/core/geometry";
import { BlockQuickPick } from "#/pages/designer/kit/quick-pick/block-quick-pick";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { readAddNodeItems } from "#/pages/flow/workspace/add-node-items";
import { searchRegistryPackages } from "#/pages/flow/workspace/package-search";
import { registryUriPrefix } from "#/pages/flow/workspace/registry-block-uri";
import { toast } from "#/pages/kit/toast";
import { useAction } from "#/pages/kit/use-action";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import { useDesigner } from "../designer-context";
import type { LooseWire } from "../wires/loose-wire";
import { pointAnchor } from "./point-anchor";

interface AddNodeMenuProps {
  /** In the window. */
  readonly at: XYPosition;
  readonly wire?: LooseWire;
  /** Something is being added there. */
  readonly onAdd?: (() => void) | undefined;
  readonly onClose: () => void;
}

/** How far a node that feeds an input stands to its left. */
const roomForOutput = 250;

/** All that can be added to the flow, at the place where people have asked for it. */
export function AddNodeMenu({ at, wire, onAdd, onClose }: AddNodeMenuProps) {
  const designer = useDesigner();
  const { workspace } = designer.services.project;
  const { screenToFlowPosition } = useReactFlow();
  const [t, language] = [useTranslate(), useLanguage()];
  const words = useDesignerTexts();
  const { run } = useAction();
  // Packages are read when the list is built, so one that arrives while the menu is open changes
  // nothing here until a dependency does.
  const items = useMemo(
    () =>
      buildAddNodeMenu({
        items: readAddNodeItems(workspace.packageMeta, workspace.$.availablePackages.peek()),
        canAddSlot: designer.flow.manifestType === "subflow",
        texts: {
          value: words("schemaEditor.value"),
          condition: words("condition.title"),
          slot: t("slot.title"),
          comment: t("blockType.comment"),
          ownBlocks: t("explorers.sharedBlock.title"),
        },
        ...(wire && { handle: wire.handle }),
      }),
    [designer, workspace, t, words, wire],
  );

  const search = useCallback(
    async (text: string) => {
      const { items: found } = await searchRegistryPackages(text, { language });
      return buildRegistryMenu(found, new Set(workspace.$.availablePackages.peek().keys()));
    },
    [language, workspace],
  );

  async function add(item: QuickPickItem, handle?: string): Promise<void> {
    const { x, y } = screenToFlowPosition(at);
    // A handle on the left is an input, so the new node has to feed it and moves to its left: a
    // wire let go at flow x 600 puts the node at x 350. In all other cases it goes to the point
    // itself.
    const position = wire?.handle.side === "left" ? { x: x - roomForOutput, y } : { x, y };
    // Called before the wait, so the caller hears of it even if addNode then yields no id.
    onAdd?.();
    const id = await addNode(designer, item, position);
    // Without an id there is nothing to connect. The half is the end of the wire that already has
    // a node, and the handle is undefined for registry items, as fetchAndAdd passes none.
    if (id !== undefined && wire) connectNewNode(designer, id, wire.half, handle);
  }

  /** The registry may take a while, and people see no menu any more. */
  async function fetchAndAdd(item: QuickPickItem, key: string): Promise<void> {
    const tell = () => toast.info(t("designer.fetchingBlockInfo"), { key, seconds: 60 });
    // An add that takes 200 ms shows no message, while one of two seconds shows it after the first
    // 300 ms.
    const timer = setTimeout(tell, 300);
    try {
      await add(item);
    } finally {
      // Runs after a failure, too. Without it, a quick add would be followed by a message that
      // nothing here closes any more.
      clearTimeout(timer);
      toast.close(key);
    }
  }

  function pick(item: QuickPickItem, handle?: string): void {
    onClose();
    const { data } = item;
    if (data?.startsWith(registryUriPrefix)) {
      void run(() => fetchAndAdd(item, data), { failed: t("designer.blockNotFound") });
    } else void run(() => add(item, handle));
  }

  return (
    <BlockQuickPick
      hideDescription
      anchor={pointAnchor(at)}
      items={items}
      onSearch={search}
      onPick={pick}
      onClose={onClose}
    />
  );
}
