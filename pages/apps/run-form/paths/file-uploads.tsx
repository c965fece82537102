import type { ReactNode } from "react";
import { shortFileName } from "#/base/short-file-name";
import type { UploadQueue } from "#/pages/client/uploads/upload-queue";
import { FileName } from "#/pages/kit/file-name";
import { IconButton } from "#/pages/kit/icon-button";
import { InSteps } from "#/pages/kit/in-steps";
import { toast } from "#/pages/kit/toast";
import { UploadRow } from "#/pages/kit/upload-row";
import { useTranslate } from "#/pages/kit/use-translate";
import { fileIconOf } from "#/pages/storage/explorer/file-icon";
import { UploadArea } from "./upload-area";
import { type UploadEvents, useInputUploads } from "./use-input-uploads";
import styles from "./file-uploads.module.css";

/** How high a row is with its button. */
const rowLines = 1.7;

interface FileUploadsProps extends UploadEvents {
  /** Brings files of this machine to where runs find them. */
  readonly queue: UploadQueue;
  /** Addresses of the files that are there. */
  readonly files: readonly string[];
  readonly isSingle?: boolean;
  /** Says how to add one. */
  readonly hint: ReactNode;
  /** The extensions of the files that a dialog offers, each with its dot, joined by commas. */
  readonly accept?: string | undefined;
  readonly disabled: boolean;
  /** Says why a file isn't taken. */
  readonly refuse?: (file: File) => string | undefined;
  readonly onRemove: (address: string) => void;
  /** Stands above the files. */
  readonly children?: ReactNode;
}

/** Files of this machine that a run gets. */
export function FileUploads({
  queue,
  files,
  isSingle = false,
  hint,
  accept,
  disabled,
  refuse,
  onRemove,
  children,
  ...on
}: FileUploadsProps) {
  const uploads = useInputUploads(queue, on);

  function add(chosen: readonly File[]): void {
    const taken = (isSingle ? chosen.slice(0, 1) : chosen).filter((file) => {
      const refusal = refuse?.(file);
      if (refusal) toast.error(refusal);
      return !refusal;
    });
    // Others take the place of what couldn't be uploaded.
    if (taken.length > 0) queue.removeFailed();
    queue.add(taken);
  }

  const isFull = isSingle && (files.length > 0 || uploads.some(({ state }) => state.kind !== "failed"));
  return (
    <div className={styles.uploads}>
      {!isFull && (
        <UploadArea isSingle={isSingle} accept={accept} disabled={disabled} onChoose={add}>
          {hint}
        </UploadArea>
      )}
      {children}
      {files.length + uploads.length > 0 && (
        <ul className={styles.files}>
          <InSteps
            items={files}
            lines={rowLines}
            draw={(address) => (
              <FileRow key={address} address={address} disabled={disabled} onRemove={onRemove} />
            )}
          />
          <InSteps
            items={uploads}
            lines={rowLines}
            draw={(upload) => (
              <UploadRow
                key={upload.id}
                upload={upload}
                onRetry={(id) => queue.retryFailed([id])}
                onCancel={(id) => queue.remove([id])}
              />
            )}
          />
        </ul>
      )}
    </div>
  );
}

interface FileRowProps extends Pick<FileUploadsProps, "disabled" | "onRemove"> {
  readonly address: string;
}

function FileRow({ address, disabled, onRemove }: FileRowProps) {
  const t = useTranslate();
  const name = shortFileName(address.replace(/\/$/, ""));
  return (
    <li>
      <i className={fileIconOf({ key: address, fileName: name })} aria-hidden />
      <FileName name={name} />
      <IconButton
        icon="i-hugeicons:cancel-01"
        label={t("applets.delete")}
        disabled={disabled}
        onClick={() => onRemove(address)}
      />
    </li>
  );
}
