/*
 * Turns the result of a save into a toast. Without a path or a host the toast holds only words;
 * with both it gains two buttons, which show the saved thing in its folder or open it. Both forms
 * of the toast share one key per kind, and a button that fails reports under a second key.
 */
import type { SaveResult } from "#/contracts/host/save-to";
import { failureOf } from "#/pages/client/failure-text";
import { hostServices } from "#/pages/client/host-services";
import { unhurried } from "#/pages/client/unhurried";
import { toast } from "#/pages/kit/toast";
import type { PageTextKey, PageTranslate } from "#/texts/page-texts";
import styles from "./say-where-saved.module.css";

/** By what was saved, since each has words of its own. */
const words = {
  file: {
    saved: "chat.file-preview.saved",
    notShown: "chat.file-preview.failed",
    notOpened: "chat.file-preview.failed",
  },
  picture: {
    saved: "chat.connectorAsyncAction.downloadImageSuccess",
    notShown: "chat.connectorAsyncAction.showDownloadedImageInFolderFailed",
    notOpened: "chat.connectorAsyncAction.openDownloadedImageFailed",
  },
} as const satisfies Record<string, Record<string, PageTextKey>>;

/** Tells the user that something has been saved, and leads to it where the host can. */
export function sayWhereSaved(result: SaveResult, kind: keyof typeof words, t: PageTranslate): void {
  // Any other status passes in silence here, so a caller that wants to tell of it must do so
  // itself.
  if (result.status !== "saved") return;
  const { saved, notShown, notOpened } = words[kind];
  // For a picture this is "picture-save", and a failing button uses "picture-save-not-shown", so
  // the error doesn't go under the key of the success.
  const key = `${kind}-save`;
  const { filePath } = result;
  const host = hostServices?.host;
  if (!filePath || !host) return toast.success(t(saved), { key });

  // The two buttons differ in label, failure text and host call. A rejected call is caught here,
  // since nothing awaits the click.
  const button = (label: PageTextKey, failure: PageTextKey, act: (path: string) => Promise<void>) => (
    <button
      ref={unhurried}
      type="button"
      className={styles.action}
      onClick={() =>
        act(filePath).catch((error: unknown) => {
          console.warn("[files] a saved file could not be shown", error);
          toast.error(failureOf(error, t(failure), t), { key: `${key}-not-shown` });
        })
      }
    >
      {t(label)}
    </button>
  );
  const content = (
    <>
      {t(saved)}
      {button("chat.connectorAsyncAction.showDownloadedImageInFolder", notShown, (path) =>
        host.showItemInFolder(path),
      )}
      {button("chat.connectorAsyncAction.openDownloadedImage", notOpened, (path) => host.openPath(path))}
    </>
  );
  toast.success(content, { key, seconds: 8 });
}
