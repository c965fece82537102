import { useRef } from "react";
import { confirmAction } from "./confirmation";
import { useTranslate } from "./use-translate";

/** The way out of a dialog in which one writes. It asks first when something would be lost; `object` is what was written. */
export function useLeaveDraft(isChanged: boolean, object: string, onClose: () => void): () => void {
  const t = useTranslate();
  const isAsking = useRef(false);

  async function ask(): Promise<void> {
    if (isAsking.current) return;
    isAsking.current = true;
    const isConfirmed = await confirmAction({
      title: t("discard-changes"),
      object,
      action: t("discard"),
      danger: true,
    });
    isAsking.current = false;
    if (isConfirmed) onClose();
  }
  return () => (isChanged ? void ask() : onClose());
}
