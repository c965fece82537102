/*
 * Draws one cell of the name column: an icon, then the name or its editor, then a note while the
 * entry is on its way elsewhere. Whether the editor is shown depends on the store's editor mode
 * alone.
 */
import { useMemo } from "react";
import { derive } from "#/base/cell";
import { FileName } from "#/pages/kit/file-name";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { type FileEntry, folderOf, isFolder, nameOf } from "../data/file-entry";
import type { ExplorerStore } from "./explorer-store";
import { fileIconOf } from "./file-icon";
import { FileNameInput } from "./file-name-input";
import styles from "./file-name-cell.module.css";

interface FileNameCellProps {
  readonly store: ExplorerStore;
  readonly entry: FileEntry;
}

/** A file's icon and name, or the field in which the user writes another one. */
export function FileNameCell({ store, entry }: FileNameCellProps) {
  const t = useTranslate();
  const { editorMode$ } = store.$;
  const { movingTo } = entry;
  // Narrows the editor's state to whether it concerns this row, a value that changes only as this
  // row's edit begins or ends. The memo keeps one derived cell across renders.
  const isEdited = useValue(
    useMemo(() => derive(() => editorMode$.value?.file.key === entry.key), [editorMode$, entry.key]),
  );
  // The note tells a renaming from a move by the folders: /docs/a.txt to /docs/b.txt is a
  // renaming, to /lists/a.txt a move.
  return (
    <span className={styles.cell}>
      <i className={fileIconOf(entry)} data-folder={isFolder(entry) || undefined} aria-hidden />
      {isEdited ? <FileNameInput store={store} entry={entry} /> : <FileName name={entry.fileName} />}
      {movingTo !== undefined && (
        <span className={styles.moving} title={movingTo}>
          <i className="i-hugeicons:loading-03 is-spinning" aria-hidden />
          {folderOf(movingTo) === folderOf(entry.key)
            ? t("storage.renaming-to", { name: nameOf(movingTo) })
            : t("storage.moving-to", { path: folderOf(movingTo) })}
        </span>
      )}
    </span>
  );
}
