/*
 * Holds the table of file actions and picks those that fit a selection. The table is the single
 * source: its keys make up the action type, and their order is the order of the answer.
 */
import type { PageTextKey } from "#/texts/page-texts";
import { type FileEntry, isFolder } from "../data/file-entry";
import type { ExplorerStore } from "./explorer-store";

export type FileAction = keyof typeof fileActions;

/** What can be done with chosen files, in the order of the menu. */
export const fileActions = {
  revealInFinder: { label: "storage.reveal-in-folder", icon: "i-hugeicons:folder-search" },
  rename: { label: "storage.rename", icon: "i-hugeicons:pencil-edit-02" },
  open: { label: "storage.open", icon: "i-hugeicons:folder-open" },
  move: { label: "storage.move", icon: "i-hugeicons:folder-transfer" },
  download: { label: "storage.download", icon: "i-hugeicons:download-04" },
  delete: { label: "storage.delete", icon: "i-hugeicons:delete-02" },
} as const satisfies Record<string, { label: PageTextKey; icon: string }>;

/** The actions that make sense for what is chosen. */
export function offeredActions(
  chosen: readonly FileEntry[],
  store: Pick<ExplorerStore, "downloadSelectedFiles" | "openMoveModal" | "revealSelectedFileInFinder">,
): readonly FileAction[] {
  // The record type demands a rule for each action in the table. One file and one folder together
  // get move, download and delete, as far as the store has the optional methods; download needs at
  // least one file. With nothing chosen each rule is false.
  const offers: Record<FileAction, boolean> = {
    revealInFinder: !!store.revealSelectedFileInFinder && chosen.length === 1,
    rename: chosen.length === 1,
    open: chosen.length === 1,
    move: !!store.openMoveModal && chosen.length > 0,
    download: !!store.downloadSelectedFiles && chosen.some((entry) => !isFolder(entry)),
    delete: chosen.length > 0,
  };
  return (Object.keys(fileActions) as FileAction[]).filter((action) => offers[action]);
}
