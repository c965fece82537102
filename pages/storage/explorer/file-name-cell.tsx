import { useMemo } from "react";
import { derive } from "#/base/cell";
import { FileName } from "#/pages/kit/file-name";
import { useValue } from "#/pages/kit/use-value";
import { type FileEntry, isFolder } from "../data/file-entry";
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
  const { editorMode$ } = store.$;
  const isEdited = useValue(
    useMemo(() => derive(() => editorMode$.value?.file.key === entry.key), [editorMode$, entry.key]),
  );
  return (
    <span className={styles.cell}>
      <i className={fileIconOf(entry)} data-folder={isFolder(entry) || undefined} aria-hidden />
      {isEdited ? <FileNameInput store={store} entry={entry} /> : <FileName name={entry.fileName} />}
    </span>
  );
}
