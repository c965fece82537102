/*
 * Turns what the user does in the file explorer into calls on its store, and shows whether any of
 * them is still going on. Changes pass through `run`, which counts them and reports failures in
 * the user's language, while downloads have an action of their own. Both feed `isBusy`. Opening,
 * renaming and moving are handed on without being counted.
 */
import { useState } from "react";
import { confirmAction } from "#/pages/kit/confirmation";
import { toast } from "#/pages/kit/toast";
import { useAction } from "#/pages/kit/use-action";
import { useReport } from "#/pages/kit/use-report";
import { useTranslate } from "#/pages/kit/use-translate";
import { sayWhereSaved } from "#/pages/preview/files/say-where-saved";
import { type FileEntry, isFolder } from "../data/file-entry";
import type { ExplorerStore } from "./explorer-store";
import type { FileAction } from "./file-actions";
import { refusalText } from "./refusal-text";

export interface FileActions {
  readonly isBusy: boolean;
  readonly open: (entry: FileEntry) => void;
  /** Does something with what is chosen, and says how it went. */
  readonly act: (action: FileAction) => void;
  readonly run: (work: () => Promise<unknown>) => void;
}

/** `openFile` hears of a file that is opened; folders open in the store. */
export function useFileActions(store: ExplorerStore, openFile: (file: FileEntry) => void): FileActions {
  const t = useTranslate();
  const downloading = useAction();
  const report = useReport();
  // A count and not a flag, since changes may overlap: two at once go 1, 2, 1, 0, and only the
  // last to end makes it idle.
  const [changes, setChanges] = useState(0);
  /** One needn't wait for another: a long download would swallow what is dropped, or deleted, meanwhile. */
  async function run(work: () => Promise<unknown>): Promise<void> {
    setChanges((count) => count + 1);
    await report(async () => {
      try {
        await work();
      } catch (error) {
        // Reworded before `report` gets it; the first error stays on as the cause.
        throw new Error(refusalText(error, false, t), { cause: error });
      }
    });
    setChanges((count) => count - 1);
  }
  // Reads the selection when an action is called, not when the hook is drawn.
  const chosen = () => [...store.selectedFileMap.values()];
  const open = (entry: FileEntry) => {
    if (isFolder(entry)) void store.enterDirectory(entry.key);
    else openFile(entry);
  };

  function deleteChosen(): void {
    const [first, ...others] = chosen();
    // Nothing chosen, nothing asked.
    if (!first) return;
    // With 3 chosen, `others` holds 2 and the question tells the number; a single entry is called
    // by its name.
    const count = others.length + 1;
    const question = {
      title: t("storage.delete-description"),
      object: count === 1 ? first.fileName : t("storage.preview-multiple-files", { count }),
      action: t("storage.delete-confirm"),
      danger: true,
    };
    void confirmAction(question, () => run(() => store.deleteSelectedFiles()));
  }

  // The record type demands an entry for every `FileAction`, so a new action without one doesn't
  // compile. Revealing and moving do nothing where the store lacks the method.
  const actions: Record<FileAction, () => void> = {
    revealInFinder: () => void run(async () => store.revealSelectedFileInFinder?.()),
    move: () => store.openMoveModal?.(),
    rename: () => store.startRename(),
    open: () => {
      // Of several chosen entries just the first is opened.
      const [first] = chosen();
      if (first) open(first);
    },
    download: () => {
      // This only tells the user about folders; the selection itself is left as it is for the
      // store.
      if (chosen().some(isFolder)) toast.info(t("storage.download-skip-folders"));
      void downloading.run(async () => sayWhereSaved(await store.downloadSelectedFiles!(), "file", t));
    },
    delete: deleteChosen,
  };
  const isBusy = downloading.isBusy || changes > 0;
  return { isBusy, open, act: (action) => actions[action](), run: (work) => void run(work) };
}
