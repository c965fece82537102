import { useCallback } from "react";
import { UnreadableTextsError } from "#/pages/flow/model/translations/translation-file";
import { toast } from "#/pages/kit/toast";
import { useDesignerTexts } from "./use-designer-texts";

/** For changes of a package's texts: says which file is broken where they can't be kept. */
export function useTextChange(): (change: () => void) => void {
  const words = useDesignerTexts();
  return useCallback(
    (change) => {
      try {
        change();
      } catch (error) {
        if (!(error instanceof UnreadableTextsError)) throw error;
        // One message, however much is typed.
        toast.error(words("l10n.brokenFile", { file: error.file }), { key: error.file });
      }
    },
    [words],
  );
}
