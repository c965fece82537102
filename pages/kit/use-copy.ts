import { useCallback } from "react";
import { copyText } from "./clipboard-text";
import { toast } from "./toast";
import { useTranslate } from "./use-translate";

/** Copies text and then says so; a failure is said too. Answers whether it was copied. */
export function useCopy(): (text: string, copied?: string, failed?: string) => Promise<boolean> {
  const t = useTranslate();
  return useCallback(
    async (text, copied = t("copied"), failed = t("copyToClipboardFailed")) => {
      try {
        await copyText(text);
      } catch (error) {
        console.warn("[clipboard] copying failed", error);
        toast.error(failed);
        return false;
      }
      toast.success(copied, { key: "copied" });
      return true;
    },
    [t],
  );
}
