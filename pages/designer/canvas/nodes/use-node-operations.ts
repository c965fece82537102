import { useMemo } from "react";
import { openBlockDesigner, openBlockSource } from "#/pages/designer/blocks/open-block";
import { deleteNodes } from "#/pages/designer/core/edits/delete-nodes";
import { duplicateNodes } from "#/pages/designer/core/edits/duplicate-nodes";
import type { NodeStore } from "#/pages/designer/core/graph/node-store";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";
import { askBeforeDeleting } from "../ask-before-deleting";
import { useDesigner } from "../designer-context";
import type { NodeOperations } from "./node-actions";

/** What the menus of a node can do here. */
export function useNodeOperations(node: NodeStore): NodeOperations {
  const designer = useDesigner();
  const [t, words] = [useTranslate(), useDesignerTexts()];
  return useMemo(() => {
    const { editable, services } = designer;
    const block = node.meta.$.blockMeta.peek();
    const shared = block && "packageMeta" in block ? block : undefined;
    const tell = async (reason: ReturnType<typeof openBlockDesigner>) => {
      const notice = await reason;
      if (notice) toast.info(t(notice));
    };
    return {
      toggleSettings: () => node.showSettings$.set(node.showSettings$.peek() ? undefined : { scope: "node" }),
      ...(shared && { openBlock: () => tell(openBlockDesigner(services, shared)) }),
      ...(shared?.blockType === "task" && { viewSource: () => tell(openBlockSource(services, shared)) }),
      ...(editable && {
        duplicate: () => duplicateNodes(designer, [node.nodeId]),
        delete: async () => {
          if (await askBeforeDeleting(words, [node])) deleteNodes(designer, [node]);
        },
      }),
    };
  }, [designer, node, t, words]);
}
