import { inOneLine } from "#/base/foreign-text/written-order";
import { isWebAddress } from "#/base/web-address";
import { hostServices } from "#/pages/client/host-services";
import { saveToService } from "#/pages/client/save-to/page-save-to";
import { useAction } from "#/pages/kit/use-action";
import { useCopy } from "#/pages/kit/use-copy";
import { useTranslate } from "#/pages/kit/use-translate";
import { sayWhereSaved } from "./say-where-saved";

interface FileAction {
  readonly label: string;
  readonly icon: string;
  readonly isBusy?: boolean;
  /** Has no button of its own. */
  readonly isOnlyInMenu?: boolean;
  readonly run: () => void;
}

export interface FilePlace {
  /** On the web, or a path on the user's machine. */
  readonly address: string;
  readonly name: string;
  /** What saving it is called there. */
  readonly saveLabel?: string;
}

/** What one can do with a file, the most usual first: keep one that lies on the web, and find one that is here. */
export function useFileActions({ address, name, saveLabel }: FilePlace): readonly FileAction[] {
  const t = useTranslate();
  const copy = useCopy();
  const { isBusy, run } = useAction();
  const host = hostServices?.host;
  const attempt = (work: () => Promise<unknown>) => void run(work, { failed: t("chat.file-preview.failed") });
  const copying: FileAction = {
    label: t("chat.file-preview.copy"),
    icon: "i-hugeicons:copy-01",
    run: () => void copy(inOneLine(address)),
  };
  const isOnWeb = isWebAddress(address);
  const save = async () => sayWhereSaved(await saveToService.save("media", address, name), "file", t);
  const saving: FileAction = {
    label: saveLabel ?? t(isOnWeb ? "chat.file-preview.download" : "chat.save-as"),
    icon: "i-hugeicons:download-04",
    isBusy,
    run: () => attempt(save),
  };
  if (isOnWeb) {
    return [saving, { ...copying, isOnlyInMenu: true }];
  }
  if (!host) return [copying];
  const showing: FileAction = {
    label: t("chat.video-preview.show-in-folder"),
    icon: "i-hugeicons:folder-01",
    run: () => attempt(() => host.showItemInFolder(address)),
  };
  return [{ ...saving, isOnlyInMenu: true }, copying, showing];
}
