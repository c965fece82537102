/*
 * Joins the header, the file table, the context menu and the drag preview over one store. The
 * selection lives in the store's map, which the table is given, the menu follows and the handlers
 * here read or clear. Keys and menu items go through the same act function, while dropped files
 * and dragged rows go through run. Pasted and picked files are handed straight to the store.
 */
import clsx from "clsx";
import {
  type ClipboardEvent,
  type KeyboardEvent,
  type MouseEvent,
  useCallback,
  useEffect,
  useMemo,
  useRef,
  useState,
} from "react";
import { Button } from "#/pages/kit/button";
import { ContextMenu, ContextMenuTrigger } from "#/pages/kit/context-menu";
import { EmptyState } from "#/pages/kit/empty-state";
import type { LongListHandle } from "#/pages/kit/long-list/long-list";
import { ProgressBar } from "#/pages/kit/progress-bar";
import type { TableSort } from "#/pages/kit/table/sort-rows";
import { Table } from "#/pages/kit/table/table";
import { useFileDrop } from "#/pages/kit/use-file-drop";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { type FileEntry, isFolder } from "../data/file-entry";
import { matchesExtensions } from "./dialog/file-filter";
import { DragPreview } from "./drag-preview";
import { ExplorerHeader } from "./explorer-header";
import type { ExplorerStore } from "./explorer-store";
import { fileColumns } from "./file-columns";
import { FileMenu } from "./file-menu";
import { pickFiles } from "./pick-files";
import type { FileActions } from "./use-file-actions";
import { useRowDrag } from "./use-row-drag";
import styles from "./file-explorer.module.css";

export interface FileExplorerProps {
  readonly store: ExplorerStore;
  readonly isSingle?: boolean;
  readonly actions: FileActions;
  /** What the list is sorted by at first. */
  readonly defaultSortField?: "fileName" | "createAt";
  /** Files that end otherwise can't be chosen; where the list is empty, only folders can. Must stay the same list. */
  readonly extensions?: readonly string[] | undefined;
  /** Enter, where it opens nothing. */
  readonly onCommit?: (() => void) | undefined;
}

/** One folder at a time, with all that one does to files. */
export function FileExplorer(props: FileExplorerProps) {
  const { store, isSingle = false, actions, defaultSortField = "fileName", extensions, onCommit } = props;
  const t = useTranslate();
  const files = useValue(store.$.files$);
  const listing = useValue(store.$.listing$);
  const edited = useValue(store.$.editorMode$);
  // Has no setter, so it stays as it was at the first render: a later change of defaultSortField
  // has no effect. The table gets it beside the sort that the user can change.
  const [order] = useState<TableSort>({ column: defaultSortField, isDescending: false });
  const [sort, setSort] = useState<TableSort | undefined>(order);
  const columns = useMemo(() => fileColumns(store, t), [store, t]);
  // Blocks an entry that is on its way to another path, and a file whose ending isn't asked for;
  // folders are spared the second rule. An empty list still restricts, since an array is truthy,
  // and only undefined lifts the restriction.
  const isDisabled = useCallback(
    (entry: FileEntry) =>
      entry.movingTo !== undefined ||
      (!!extensions && !isFolder(entry) && !matchesExtensions(entry.fileName, extensions)),
    [extensions],
  );
  const area = useRef<HTMLDivElement>(null);
  const list = useRef<LongListHandle>(null);

  const { isBusy, open, act, run } = actions;
  const isFileOver = useFileDrop(area, (dropped) => run(async () => store.onDropFilesAndFolders?.(dropped)));

  // The assertion on move holds because begin is attached below only where the store has that
  // method.
  const { drag, begin } = useRowDrag(store, (folder) => run(() => store.move!(folder)));

  // Reduced to the folder's key, so that the effect runs when another folder is being made and not
  // for each new editor state.
  const newFolder = edited?.file.isNewlyCreated && edited.file.key;
  useEffect(() => {
    if (newFolder) list.current!.showRow(newFolder);
  }, [newFolder]);
  // Whoever has written a name goes on in the list.
  const isEditing = edited !== undefined;
  // Runs at the start as well, so the list has the focus from the beginning unless a name is being
  // written. After an edit it also brings the first chosen row into view; with nothing chosen
  // there is no key and no scrolling.
  useEffect(() => {
    if (isEditing) return;
    list.current!.window.focus();
    const [named] = store.selectedFileMap.keys();
    if (named) list.current!.showRow(named);
  }, [isEditing, store]);

  function obeyKey(event: KeyboardEvent): void {
    // A held key must not act again, and keys pressed in a field or on a button belong to that
    // control.
    if (event.repeat || (event.target as Element).closest("input, button")) return;
    const isMac = navigator.platform.includes("Mac");
    // On a Mac deleting takes Command and Backspace without Option; elsewhere it is Delete without
    // Shift.
    const deletes = isMac
      ? event.key === "Backspace" && event.metaKey && !event.altKey
      : event.key === "Delete" && !event.shiftKey;
    if (deletes) act("delete");
    else if (event.key === "F2") act("rename");
    else if (event.key === "Enter" && !event.defaultPrevented) onCommit?.();
    else return;
    // Reached only for the keys named above. Others have returned and keep what the browser does
    // with them, as does an Enter that was already handled further inside.
    event.preventDefault();
  }
  function takePasted(event: ClipboardEvent): void {
    // Office programs add a picture to the text that somebody pastes into a name.
    if ((event.target as Element).closest("input")) return;
    // The copy doesn't depend on the clipboard's own list, which belongs to the event. Pasted text
    // brings no files and so starts nothing.
    const pasted = [...event.clipboardData.files];
    if (pasted.length > 0) store.uploadFiles?.(pasted);
  }
  /** Beside the rows one means the folder. */
  function chooseNothing({ target }: MouseEvent): void {
    // A press on an element with data-key, a column header or a button keeps the choice. Since the
    // press comes before the context menu, a right click beside these opens the menu for the
    // folder.
    if (!(target as Element).closest("[data-key], [role=columnheader], button"))
      store.selectedFileMap.clear();
  }

  return (
    <div ref={area} className={styles.explorer} onPaste={takePasted}>
      <ExplorerHeader store={store} />
      <div className={styles.progress}>{isBusy && <ProgressBar label={t("storage.title")} />}</div>
      <ContextMenu>
        <ContextMenuTrigger
          className={clsx(styles.files, isFileOver && styles.over)}
          onKeyDown={obeyKey}
          onMouseDown={chooseNothing}
          onPointerDown={store.move && begin}
        >
          <Table
            ref={list}
            label={t("storage.title")}
            className={styles.table}
            rows={files}
            columns={columns}
            sort={sort}
            order={order}
            onSort={setSort}
            chosen={store.selectedFileMap}
            isSingle={isSingle}
            isDisabled={isDisabled}
            onOpen={open}
            source={{
              state: listing,
              // The arrow functions keep the store as the receiver of its own methods.
              reload: () => store.refreshDirectory(),
              loadMore: () => store.fetchMoreFiles(),
            }}
            empty={
              <EmptyState
                icon="i-hugeicons:folder-cloud"
                title={t("storage.no-data")}
                action={
                  store.uploadFiles && (
                    <Button
                      icon="i-hugeicons:upload-01"
                      onClick={() => pickFiles("files", (picked) => store.uploadFiles!(picked))}
                    >
                      {t("storage.nav-upload-files")}
                    </Button>
                  )
                }
              >
                {store.onDropFilesAndFolders && t("storage.drop-to-storage")}
              </EmptyState>
            }
          />
        </ContextMenuTrigger>
        <FileMenu store={store} onAct={act} />
      </ContextMenu>
      {drag && <DragPreview drag={drag} chosen={[...store.selectedFileMap.$.peek().values()]} />}
    </div>
  );
}
