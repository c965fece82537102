/*
 * Gathers what can be done with a node into one object, in which an operation that doesn't apply
 * is missing. Block metadata decides about opening, source and documentation, and the designer's
 * `editable` decides about duplicating and deleting. Callers can therefore test for a key, as the
 * settings panel does by passing `delete` on as it is.
 */
import { useMemo } from "react";
import { derive } from "#/base/cell";
import { equalData } from "#/base/equality";
import { openInNewTab } from "#/pages/client/open-in-new-tab";
import { packageHubUrl } from "#/pages/client/package-hub";
import { connectionsOf } from "#/pages/designer/core/block-connections";
import { duplicateNodes } from "#/pages/designer/core/edits/duplicate-nodes";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { useAction } from "#/pages/kit/use-action";
import { useValue } from "#/pages/kit/use-value";
import { deleteWhenConfirmed } from "../ask-before-deleting";
import { useDesigner } from "../designer-context";
import { connectionAction } from "./connection-action";
import type { NodeOperations } from "./node-actions";
import { useOpenBlock } from "./use-open-block";

/** What people can do with a node here. */
export function useNodeOperations(node: NodeStore): NodeOperations {
  const designer = useDesigner();
  const words = useDesignerTexts();
  const { openBlock, openSource } = useOpenBlock();
  const { run } = useAction();
  const { editable, services } = designer;
  const block = useValue(node.meta.$.blockMeta);
  // `connectionsOf` is compared by content, so an equal result needn't change `connections` and
  // with it the object below.
  const connections$ = useMemo(
    () => derive(() => connectionsOf(block, services.project.connectors), equalData),
    [block, services],
  );
  const connections = useValue(connections$);
  // The object stays the same until one of the dependencies changes, which needs `openBlock` and
  // `openSource` to be stable too.
  return useMemo(() => {
    // Other kinds of block, and a block that isn't there yet, give undefined and lose all three
    // block operations. A subflow can be opened but has no `viewSource`.
    const shared = block?.blockType === "task" || block?.blockType === "subflow" ? block : undefined;
    const { showSettings$ } = node;
    return {
      toggleSettings: () =>
        showSettings$.set(showSettings$.peek()?.scope === "node" ? undefined : { scope: "node" }),
      connections: connectionAction(words, connections),
      ...(shared && { openBlock: () => openBlock(shared) }),
      ...(shared?.blockType === "task" && { viewSource: () => openSource(shared) }),
      ...(shared &&
        !shared.packageMeta.writable && {
          // Offered only for blocks from packages that can't be written to; the page is found by
          // the package's name.
          openDocumentation: () => openInNewTab(packageHubUrl(shared.packageMeta.packageName)),
        }),
      ...(editable && {
        // Goes through `run`, unlike deleting, which asks first.
        duplicate: () => run(() => duplicateNodes(designer, [node.nodeId])),
        delete: () => deleteWhenConfirmed(designer, words, [node]),
      }),
    };
  }, [designer, editable, node, block, connections, words, openBlock, openSource, run]);
}
