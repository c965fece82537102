import { useEffect, useEffectEvent, useRef } from "react";
import { askWhether } from "./confirmation";
import { useTranslate } from "./use-translate";

/** Each lets go of what was written in an open dialog, if the user agrees, and answers whether they did. */
export const openDrafts = new Set<() => Promise<boolean>>();

/**
 * The way out of a dialog in which one writes. It asks first when something would be lost; `object` is what was written. So
 * does the way back to another page.
 */
export function useLeaveDraft(isChanged: boolean, object: string, onClose: () => void): () => void {
  const discard = useDiscard(object, onClose);
  const leave = useEffectEvent(discard);
  useEffect(() => {
    if (!isChanged) return undefined;
    const draft = () => leave();
    openDrafts.add(draft);
    return () => void openDrafts.delete(draft);
  }, [isChanged]);
  return () => (isChanged ? void discard() : onClose());
}

/** Asks whether something that was written may go, and answers it. */
export function useDiscard(object: string, onDiscard: () => void): () => Promise<boolean> {
  const t = useTranslate();
  const asked = useRef<Promise<boolean>>(undefined);

  async function ask(): Promise<boolean> {
    const isConfirmed = await askWhether({
      title: t("discard-changes"),
      object,
      action: t("discard"),
      danger: true,
    });
    asked.current = undefined;
    if (isConfirmed) onDiscard();
    return isConfirmed;
  }
  return () => (asked.current ??= ask());
}
