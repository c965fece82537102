/*
 * Offers one button as both drop target and opener of the file dialog, and passes the files of
 * either way to onChoose. It judges none of them itself, so limits on number or kind are up to the
 * receiver.
 */
import { type ReactNode, useRef } from "react";
import { useFileDrop } from "#/pages/kit/use-file-drop";
import { walkDataTransferItems } from "#/pages/storage/data/dropped-files";
import styles from "./file-uploads.module.css";

interface UploadAreaProps {
  readonly isSingle: boolean;
  /**
   * Narrows the dialog alone; dropped files of other kinds still reach onChoose.
   */
  readonly accept: string | undefined;
  readonly disabled: boolean;
  readonly onChoose: (files: readonly File[]) => void;
  /** Says how to use it. */
  readonly children: ReactNode;
}

/** Takes files, dropped or chosen, and all that lies in dropped folders. */
export function UploadArea({ isSingle, accept, disabled, onChoose, children }: UploadAreaProps) {
  const area = useRef<HTMLButtonElement>(null);
  const input = useRef<HTMLInputElement>(null);
  const isFileOver = useFileDrop(area, (dropped) => {
    // Drops come through the hook and not through the button's click, so they are checked here.
    if (disabled) return;
    // Folders are walked asynchronously, so onChoose is called later than the drop.
    void walkDataTransferItems(dropped).then((files) => onChoose(files.map(({ file }) => file)));
  });
  return (
    <>
      <button
        ref={area}
        type="button"
        className={styles.area}
        data-over={isFileOver || undefined}
        disabled={disabled}
        onClick={() => input.current!.click()}
      >
        <i className="i-hugeicons:upload-01" aria-hidden />
        <span>{children}</span>
      </button>
      <input
        ref={input}
        hidden
        type="file"
        accept={accept}
        multiple={!isSingle}
        onChange={({ currentTarget }) => {
          // Copied into an array first, since clearing the value empties the input's own list.
          onChoose([...currentTarget.files!]);
          currentTarget.value = ""; // so that the same file can be chosen again
        }}
      />
    </>
  );
}
