import { failureText } from "#/pages/client/failure-text";
import type { PageTranslate } from "#/texts/page-texts";
import { EntryNameError } from "../data/entry-name";

/** Why something could not be done with a file, or with a folder. */
export function refusalText(error: unknown, isFolderName: boolean, t: PageTranslate): string {
  if (!(error instanceof EntryNameError)) return failureText(error, t);
  if (error.fault === "gone") return t("storage.no-longer-there", { name: error.entryName });
  if (error.fault === "taken") return t("storage.rename-already-exists", { name: error.entryName });
  return t(isFolderName ? "storage.invalid-directory-name-tips" : "storage.invalid-file-name-tips");
}
