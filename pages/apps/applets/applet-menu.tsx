/*
 * Offers copying and deleting for the applet at the pointer, or pasting when there is none.
 * Copying writes the applet as JSON and remembers it as the user's own; pasting reads such text,
 * has `pastedApplet` check it and adds the result to the service. Deleting is left to the parent.
 */
import { tryParseJson } from "#/base/json";
import { rememberCopy } from "#/pages/client/own-copy";
import { readClipboardText } from "#/pages/kit/clipboard-text";
import { MenuContent, MenuItem } from "#/pages/kit/menu";
import { useAction } from "#/pages/kit/use-action";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import { toAppletClipboard } from "./applet-data";
import type { AppletService } from "./applet-service";
import type { AppletStore } from "./applet-store";
import { pastedApplet } from "./pasted-applet";

interface AppletMenuProps {
  readonly service: AppletService;
  /** The applet at the pointer, if there is one. */
  readonly pointed: AppletStore | undefined;
  readonly onDelete: (applet: AppletStore) => void;
}

/** What can be done with a card, or beside all cards. */
export function AppletMenu({ service, pointed, onDelete }: AppletMenuProps) {
  const t = useTranslate();
  const copy = useCopy();
  const { run } = useAction();

  async function paste(): Promise<void> {
    // The browser can refuse to give the clipboard. The user gets a translated message, and the
    // real reason is kept as the cause.
    const text = await readClipboardText().catch((cause: unknown) => {
      throw new Error(t("pasteFromClipboardFailed"), { cause });
    });
    const copied = await pastedApplet(text);
    // Thrown rather than returned, so that it goes through `run` just like a clipboard that can't
    // be read.
    if (!copied) throw new Error(t("applets.nothingToPaste"));
    await service.add(copied);
  }

  async function copyApplet({ $ }: AppletStore): Promise<void> {
    const text = toAppletClipboard($.data$.peek());
    // What is remembered is parsed from the copied text itself, so it has the same form as what a
    // paste will read. Without it the applet would come back as somebody else's, stripped of its
    // secrets and files.
    await Promise.all([copy(text), rememberCopy(tryParseJson(text))]);
  }

  // Nothing here needs an applet, so this comes before the items that use `pointed`.
  if (!pointed) {
    return (
      <MenuContent>
        <MenuItem onClick={() => void run(paste)}>
          <i className="i-hugeicons:clipboard" aria-hidden />
          {t("pasteFromClipboard")}
        </MenuItem>
      </MenuContent>
    );
  }
  return (
    <MenuContent>
      <MenuItem onClick={() => void copyApplet(pointed)}>
        <i className="i-hugeicons:copy-01" aria-hidden />
        {t("copyToClipboard")}
      </MenuItem>
      <MenuItem danger onClick={() => onDelete(pointed)}>
        <i className="i-hugeicons:delete-02" aria-hidden />
        {t("applets.delete")}
      </MenuItem>
    </MenuContent>
  );
}
