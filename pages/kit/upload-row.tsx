/*
 * Draws one upload as a list item that follows `state.kind`. Until the upload is done or has
 * failed, its button cancels; after a failure the same button retries; once done, a check mark
 * takes the button's place and the progress bar goes. The row keeps no state of its own and gives
 * the upload's id to the callbacks.
 */
import { failureText } from "#/pages/client/failure-text";
import type { Upload } from "#/pages/client/uploads/upload-queue";
import { FileName } from "./file-name";
import { IconButton } from "./icon-button";
import { ProgressBar } from "./progress-bar";
import { WithTooltip } from "./tooltip";
import { useTranslate } from "./use-translate";
import styles from "./upload-row.module.css";

interface UploadRowProps {
  readonly upload: Upload<unknown>;
  /** The class of the icon that tells the kind of the file. */
  readonly icon?: string;
  readonly onRetry: (id: string) => void;
  readonly onCancel: (id: string) => void;
}

/** A file on its way to the cloud, in a list of such. */
export function UploadRow({ upload, icon = "i-hugeicons:file-02", onRetry, onCancel }: UploadRowProps) {
  const { id, file, state } = upload;
  const t = useTranslate();
  // Looked up by `state.kind`, so a further kind needs an entry here. They are functions so that
  // only the text in use is made; `uploading` alone reads the percent, and 40 becomes "40%".
  const status = {
    waiting: () => t("storage.pending-upload"),
    compressing: () => t("storage.pending-upload"),
    uploading: (percent: number) => `${percent}%`,
    done: () => t("storage.upload-success"),
    failed: () => t("storage.upload-fail"),
  };
  // Other kinds count as 0, which leaves the bar of a waiting file empty. A failed one gets a full
  // bar below, whatever it had reached.
  const percent = state.kind === "uploading" ? state.percent : 0;
  const hasFailed = state.kind === "failed";
  // Stands bare or inside the tooltip, which is there only when a failed upload also has an error
  // to tell of.
  const statusMark = <span className={styles.status}>{status[state.kind](percent)}</span>;
  return (
    <li className={styles.row} data-state={state.kind}>
      <i className={icon} aria-hidden />
      <div className={styles.name}>
        <FileName name={file.name} />
      </div>
      {hasFailed && state.error !== undefined ? (
        <WithTooltip isMark label={failureText(state.error, t)}>
          {statusMark}
        </WithTooltip>
      ) : (
        statusMark
      )}
      {state.kind === "done" ? (
        <i className="i-hugeicons:checkmark-circle-02" aria-hidden />
      ) : (
        <IconButton
          label={t(hasFailed ? "retry" : "cancel")}
          icon={hasFailed ? "i-hugeicons:refresh" : "i-hugeicons:cancel-01"}
          onClick={() => (hasFailed ? onRetry : onCancel)(id)}
        />
      )}
      {state.kind !== "done" && (
        <ProgressBar label={file.name} percent={hasFailed ? 100 : percent} hasFailed={hasFailed} />
      )}
    </li>
  );
}
