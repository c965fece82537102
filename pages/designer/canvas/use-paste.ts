/*
 * Waits for the clipboard's texts and pastes them as an action, with a dialog that lists the
 * packages to agree to.
 */
import { useCallback } from "react";
import type { XYPosition } from "#/pages/designer/core/geometry";
import { useDesignerTexts } from "#/pages/designer/kit/use-designer-texts";
import { askWhether } from "#/pages/kit/confirmation";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { type ClipboardTexts, pasteFromClipboard } from "./clipboard";
import { useDesigner } from "./designer-context";

/** Pastes nodes at a place on the canvas, and asks before these bring packages along. */
export function usePaste(): (texts: Promise<ClipboardTexts> | ClipboardTexts, point: XYPosition) => void {
  const designer = useDesigner();
  const [t, words] = [useTranslate(), useDesignerTexts()];
  const { run } = useAction();
  // useCanvasKeys has this function among the dependencies of its effect, so a new one with each
  // drawing would take all its listeners off and put them on again.
  return useCallback(
    (texts, point) => {
      const agree = (packageNames: readonly string[]) =>
        askWhether({
          title: words("paste.packages"),
          object: packageNames.join(", "),
          consequence: words("paste.packagesHelp"),
          action: words("contextMenu.paste"),
        });
      // Awaiting inside the action makes a rejected promise of texts fail it just as the paste
      // itself would.
      const paste = async () => pasteFromClipboard(designer, await texts, point, agree);
      void run(paste, { failed: t("pasteFromClipboardFailed") });
    },
    [designer, run, t, words],
  );
}
