/*
 * Shows a dialog over one cloud storage store: the explorer chooses and arranges entries, the
 * panel below lists the uploads, and the buttons hand the choice to the caller. The outer
 * component opens the store, and the inner one reads the selection from it. Both the select button
 * and the file actions end in `choose`, which turns entries into full paths, waits for the caller
 * and then closes the dialog.
 */
import { USER_STORAGE_PATH } from "#/pages/client/workspace-paths";
import { Button } from "#/pages/kit/button";
import { Dialog } from "#/pages/kit/dialog";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { CloudStorageStore } from "./data/cloud-storage-store";
import type { FileEntry } from "./data/file-entry";
import { ChosenFiles } from "./explorer/chosen-files";
import { FileExplorer } from "./explorer/file-explorer";
import { UploadPanel } from "./explorer/upload-panel";
import { useFileActions } from "./explorer/use-file-actions";
import { useCloudStorageStore } from "./use-cloud-storage-store";
import styles from "./cloud-file-picker.module.css";

interface CloudFilePickerProps {
  readonly title: string;
  readonly isSingle?: boolean;
  /**
   * Gets what names the files for good: the paths under which blocks find them. A folder's ends with "/". `cloudFileLinks`
   * makes addresses of them. The picker waits, and says what went wrong.
   */
  readonly onChoose: (paths: readonly string[]) => unknown;
  readonly onClose: () => void;
}

/** The user's cloud files, to choose some of them and to keep them in order. */
export function CloudFilePicker(props: CloudFilePickerProps) {
  return <Picker {...props} store={useCloudStorageStore()} />;
}

function Picker({
  store,
  title,
  isSingle = false,
  onChoose,
  onClose,
}: CloudFilePickerProps & { readonly store: CloudStorageStore }) {
  const t = useTranslate();
  const chosen = [...useValue(store.selectedFileMap.$).values()];
  const selecting = useAction();
  // Here the entry comes from the file action itself, so `choose` gets that one entry and not the
  // whole selection.
  const actions = useFileActions(store, (entry) => void choose([entry]));

  async function choose(entries: readonly FileEntry[]): Promise<void> {
    // Keys start with "/", so the storage path goes in front without a separator: "/tea/" keeps
    // its closing slash and stays recognisable as a folder.
    const paths = entries.map(({ key }) => USER_STORAGE_PATH + key);
    // `onClose` runs only after a truthy answer from `run`; otherwise the dialog stays open, and
    // one can choose again.
    if (await selecting.run(async () => onChoose(paths))) onClose();
  }

  return (
    <Dialog
      title={title}
      width={800}
      onClose={onClose}
      actions={
        <>
          <ChosenFiles store={store} chosen={chosen} onAct={actions.act} />
          <Button onClick={onClose}>{t("storage.cancel")}</Button>
          <Button
            variant="primary"
            disabled={chosen.length === 0}
            busy={selecting.isBusy}
            onClick={() => void choose(chosen)}
          >
            {t("storage.select")}
          </Button>
        </>
      }
    >
      <div className={styles.picker}>
        <FileExplorer store={store} isSingle={isSingle} actions={actions} />
        <UploadPanel manager={store.uploadManager} />
      </div>
    </Dialog>
  );
}
