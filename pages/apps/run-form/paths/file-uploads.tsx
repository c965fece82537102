import { useEffect, useEffectEvent, useRef, useState } from "react";
import { shortFileName } from "#/base/short-file-name";
import { failureText } from "#/pages/client/failure-text";
import { uploadInputFile } from "#/pages/client/uploads/upload-input-file";
import { UploadQueue } from "#/pages/client/uploads/upload-queue";
import { FileName } from "#/pages/kit/file-name";
import { IconButton } from "#/pages/kit/icon-button";
import { toast } from "#/pages/kit/toast";
import { UploadRow } from "#/pages/kit/upload-row";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { fileIconOf } from "#/pages/storage/explorer/file-icon";
import styles from "./file-uploads.module.css";
import { UploadArea } from "./upload-area";

interface FileUploadsProps {
  /** Addresses of the files that are there. */
  readonly files: readonly string[];
  readonly isSingle?: boolean;
  readonly disabled: boolean;
  /** Says why a file isn't taken. */
  readonly refuse?: (file: File) => string | undefined;
  /** Each file is told as soon as it has arrived, in any order. */
  readonly onAdd: (address: string) => void;
  readonly onRemove: (address: string) => void;
  readonly onWait: (isWaiting: boolean) => void;
}

/** Files of this machine that a run gets. */
export function FileUploads({ files, isSingle = false, disabled, refuse, ...on }: FileUploadsProps) {
  const t = useTranslate();
  const [queue] = useState(
    () =>
      new UploadQueue(async (file, report, signal) => {
        try {
          const onProgress = (percent: number) => report({ kind: "uploading", percent });
          return await uploadInputFile(file, { signal, onProgress });
        } catch (error) {
          if (!signal.aborted) {
            toast.error(t("applets.runtimeInputs.uploadFailed", { error: failureText(error, t) }));
          }
          throw error;
        }
      }),
  );
  useEffect(() => () => queue.clear(), [queue]);
  const uploads = [...useValue(queue.uploads.$).values()];
  const done = uploads.filter(({ state }) => state.kind === "done");
  const isWaiting = uploads.some(({ state }) => state.kind !== "failed");
  const arrived = useRef(0);

  const take = useEffectEvent(() => {
    for (const { id, state } of done) {
      if (state.kind !== "done" || !queue.uploads.peek(id)) continue;
      arrived.current++;
      on.onAdd(state.result);
      queue.remove([id]);
    }
  });
  useEffect(() => {
    if (done.length > 0) take();
  }, [done.length]);

  const tellWaiting = useEffectEvent(() => {
    on.onWait(isWaiting);
    const count = isWaiting ? 0 : arrived.current;
    if (count === 0) return;
    arrived.current = 0;
    toast.success(
      count === 1
        ? t("applets.runtimeInputs.uploadSuccess")
        : t("applets.runtimeInputs.uploadMultipleSuccess", { count }),
    );
  });
  useEffect(() => tellWaiting(), [isWaiting]);

  function add(chosen: readonly File[]): void {
    const taken = (isSingle ? chosen.slice(0, 1) : chosen).filter((file) => {
      const refusal = refuse?.(file);
      if (refusal) toast.error(refusal);
      return !refusal;
    });
    queue.add(taken);
  }

  const isFull = isSingle && (files.length > 0 || uploads.length > 0);
  return (
    <div className={styles.uploads}>
      {!isFull && <UploadArea isSingle={isSingle} disabled={disabled} onChoose={add} />}
      {files.length + uploads.length > 0 && (
        <ul className={styles.files}>
          {files.map((address) => {
            const name = shortFileName(address.replace(/\/$/, ""));
            return (
              <li key={address}>
                <i className={fileIconOf({ key: address, fileName: name })} aria-hidden />
                <FileName name={name} />
                <IconButton
                  icon="i-hugeicons:cancel-01"
                  label={t("applets.delete")}
                  disabled={disabled}
                  onClick={() => on.onRemove(address)}
                />
              </li>
            );
          })}
          {uploads.map((upload) => (
            <UploadRow
              key={upload.id}
              upload={upload}
              onRetry={(id) => queue.retryFailed([id])}
              onCancel={(id) => queue.remove([id])}
            />
          ))}
        </ul>
      )}
    </div>
  );
}
