import { useEffect, useState } from "react";
import { Button } from "#/pages/kit/button";
import { Dialog } from "#/pages/kit/dialog";
import { toast } from "#/pages/kit/toast";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import styles from "./cloud-file-picker.module.css";
import { cloudFilesOf } from "./data/cloud-files-of";
import { CloudStorageStore } from "./data/cloud-storage-store";
import { ChosenFiles } from "./explorer/chosen-files";
import { FileExplorer } from "./explorer/file-explorer";
import { UploadPanel } from "./explorer/upload-panel";
import { useFileActions } from "./explorer/use-file-actions";

interface CloudFilePickerProps {
  readonly title: string;
  readonly isSingle?: boolean;
  /** Gets an address for each file, which works for an hour. The picker waits, and says what went wrong. */
  readonly onFilesSelected: (addresses: readonly string[]) => unknown;
  readonly onClose: () => void;
}

/** The user's cloud files, to choose some of them and to keep them in order. */
export function CloudFilePicker(props: CloudFilePickerProps) {
  const cloudFiles = cloudFilesOf(useWebStore());
  const [store] = useState(() => new CloudStorageStore(cloudFiles));
  useEffect(() => () => store.dispose(), [store]);
  return <Picker {...props} store={store} />;
}

function Picker({
  store,
  title,
  isSingle = false,
  onFilesSelected,
  onClose,
}: CloudFilePickerProps & { readonly store: CloudStorageStore }) {
  const t = useTranslate();
  const chosen = [...useValue(store.selectedFileMap.$).values()];
  const selecting = useAction();
  const select = (sign: () => Promise<readonly string[]>) =>
    void selecting.run(async () => {
      await onFilesSelected(await sign());
      onClose();
    });
  const actions = useFileActions(store, ({ key }) => select(async () => [await store.getDownloadUrl(key)]));

  useEffect(
    () => store.events.on("quotaExceeded", () => toast.error(t("storage.quota-exceeded"))),
    [store, t],
  );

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
            onClick={() => select(() => store.getSelectedFilesUrls())}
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
