/*
 * Wraps the two ways of opening a block so that a returned notice becomes a toast. No notice means
 * there is nothing to tell.
 */
import { useMemo } from "react";
import { openBlockDesigner, openBlockSource } from "#/pages/designer/blocks/open-block";
import type { SharedBlockMeta } from "#/pages/flow/model/package/shared-block";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";
import { useAnyDesigner } from "../designer-context";

/** Shows a block or its script, or says why they stay closed. */
export function useOpenBlock() {
  const { services } = useAnyDesigner();
  const t = useTranslate();
  // Keeps both functions the same between renders, as `useNodeOperations` has them among its memo
  // dependencies.
  return useMemo(() => {
    const opener = (open: typeof openBlockSource) => async (block: SharedBlockMeta) => {
      const notice = await open(services, block);
      if (!notice) return;
      // A missing source is shown as an error, any other notice as information.
      const tell = notice === "blockDesigner.sourceNotFound" ? toast.error : toast.info;
      tell(t(notice));
    };
    return { openBlock: opener(openBlockDesigner), openSource: opener(openBlockSource) };
  }, [services, t]);
}
