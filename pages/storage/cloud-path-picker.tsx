/*
 * Lets the user name one place in the cloud files: a file that is there, a file to be written, or
 * a folder. The former path decides which folder the store opens and which name is proposed. For a
 * folder the choice falls back to the open folder; for the other types a chosen file is needed.
 * `choose` turns the resulting key into a full path, hands it over and closes the dialog.
 */
import { USER_STORAGE_PATH } from "#/pages/client/workspace-paths";
import { Button } from "#/pages/kit/button";
import { Dialog } from "#/pages/kit/dialog";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { CloudStorageStore } from "./data/cloud-storage-store";
import { type FileEntry, folderOf, folderPath, isFolder, nameOf } from "./data/file-entry";
import { FileDialogExplorer } from "./explorer/dialog/file-dialog-explorer";
import { type FileFilter, filterAfterName, savedFileName } from "./explorer/dialog/file-filter";
import { FileExplorer } from "./explorer/file-explorer";
import { UploadPanel } from "./explorer/upload-panel";
import { useFileActions } from "./explorer/use-file-actions";
import { useCloudStorageStore } from "./use-cloud-storage-store";
import styles from "./cloud-file-picker.module.css";

interface CloudPathPickerProps {
  readonly title: string;
  /** A file that is there, a file to be written, or a folder. */
  readonly type: "file" | "save" | "directory";
  /** What is chosen so far. */
  readonly currentPath?: string | undefined;
  readonly filters?: readonly FileFilter[] | undefined;
  /** Gets the path under which blocks find it. */
  readonly onChoose: (path: string) => void;
  readonly onClose: () => void;
}

const noFiles: readonly string[] = [];

/** Names a place among the user's cloud files. */
export function CloudPathPicker(props: CloudPathPickerProps) {
  const { currentPath = "", type } = props;
  // The slash in the test keeps out paths that merely begin with the same letters. Whatever lies
  // elsewhere, or is empty, opens the top folder.
  const former = currentPath.startsWith(`${USER_STORAGE_PATH}/`)
    ? currentPath.slice(USER_STORAGE_PATH.length)
    : "/";
  // A folder is open when it is chosen, so that one can confirm it.
  const store = useCloudStorageStore(type === "directory" ? folderPath(former) : folderOf(former));
  return <Picker {...props} store={store} formerName={nameOf(former)} />;
}

interface PickerProps extends CloudPathPickerProps {
  readonly store: CloudStorageStore;
  readonly formerName: string;
}

function Picker({ store, formerName, title, type, filters, onChoose, onClose }: PickerProps) {
  const t = useTranslate();
  // With `isSingle` the first value is the choice; it is undefined when nothing is chosen.
  const [chosen] = useValue(store.selectedFileMap.$).values();
  const folder = useValue(store.$.currentPath$);
  // Whoever has opened a folder and chosen nothing in it means the folder.
  const key = type === "directory" ? (chosen?.key ?? folder) : chosen && !isFolder(chosen) && pathOf(chosen);

  function pathOf({ key: path }: FileEntry): string {
    if (type !== "save") return path;
    // For a file to be written, the folder stays and the name passes through the filter that fits
    // it, if there are filters.
    const name = nameOf(path);
    return folderOf(path) + savedFileName(name, filters?.[filterAfterName(filters, name, 0)]);
  }

  function choose(): void {
    // Also guards calls that don't come from the button, which is disabled without a key.
    if (!key) return;
    // Blocks get a folder without its closing slash: "/tea/" becomes "/tea". The top folder "/"
    // becomes the bare storage path, which opens the top folder again when it comes back as
    // `currentPath`.
    onChoose(USER_STORAGE_PATH + key.replace(/\/$/, ""));
    onClose();
  }

  // `choose` takes no entry: it hands over the key worked out from the current selection.
  const actions = useFileActions(store, choose);
  const explorer = { store, isSingle: true, actions };
  return (
    <Dialog
      title={title}
      width={800}
      onClose={onClose}
      actions={
        <>
          <Button onClick={onClose}>{t("storage.cancel")}</Button>
          <Button variant="primary" disabled={!key} onClick={choose}>
            {t("storage.select")}
          </Button>
        </>
      }
    >
      <div className={styles.picker}>
        {type === "directory" ? (
          <FileExplorer {...explorer} extensions={noFiles} />
        ) : (
          <FileDialogExplorer
            {...explorer}
            filters={filters}
            showInputFileName={type === "save"}
            defaultInputFileName={formerName}
            returnToCommit={choose}
          />
        )}
        <UploadPanel isMark manager={store.uploadManager} />
      </div>
    </Dialog>
  );
}
