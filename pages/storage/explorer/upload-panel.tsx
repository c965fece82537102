/*
 * Sums up a manager's uploads in a header and, while the panel is open, lists them with a row
 * each. The uploads are read as a live value and counted by state, and the heading, ring, buttons
 * and default openness follow from those counts. Retry, cancel and clear go to the manager. The
 * component keeps only the user's choice to open or close the list, while the module keeps a
 * record per upload for the rows.
 */
import { type CSSProperties, useCallback, useState } from "react";
import type { Upload } from "#/pages/client/uploads/upload-queue";
import { IconButton } from "#/pages/kit/icon-button";
import { LongList } from "#/pages/kit/long-list/long-list";
import { UploadRow } from "#/pages/kit/upload-row";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { UploadManager } from "../data/upload-manager";
import { fileIconOf } from "./file-icon";
import styles from "./upload-panel.module.css";

interface UploadRecord {
  readonly key: string;
  readonly upload: Upload<void>;
}

/**
 * In pixels, both the guess for one row and the measure of the whole list: 3 uploads ask for 138.
 */
const rowHeight = 46;

/** The same for as long as its upload has no news: then its row isn't drawn again when others have. */
const records = new WeakMap<Upload<void>, UploadRecord>();

/**
 * Makes the record at the first call and hands out the same object afterwards. The map holds
 * uploads weakly, so a record can go together with its upload although it points back at it.
 */
function recordOf(upload: Upload<void>): UploadRecord {
  const record = records.get(upload) ?? { key: upload.id, upload };
  records.set(upload, record);
  return record;
}

interface UploadPanelProps {
  readonly manager: UploadManager;
  /** It stands elsewhere than with the files, and only while there is something to wait for. */
  readonly isMark?: boolean;
}

/** Tells over the files how their uploads go. */
export function UploadPanel({ manager, isMark = false }: UploadPanelProps) {
  const t = useTranslate();
  // Undefined until the user presses the arrow; from then on the choice outweighs the default
  // below.
  const [chosenOpen, setOpen] = useState<boolean>();
  const uploads = [...useValue(manager.uploads.$).values()];
  // Has to stay the same function between drawings, as the records do, or unchanged rows would get
  // new props.
  const drawRow = useCallback(
    ({ upload }: UploadRecord) => (
      <UploadRow
        upload={upload}
        icon={fileIconOf({ key: upload.file.name, fileName: upload.file.name })}
        onRetry={(id) => manager.retry([id])}
        onCancel={(id) => manager.cancel([id])}
      />
    ),
    [manager],
  );
  const count = (kind: Upload["state"]["kind"]) => uploads.filter(({ state }) => state.kind === kind).length;
  const [done, failed] = [count("done"), count("failed")];
  // Also true without uploads (0 of 0), so the mark is hidden then too.
  const isComplete = done === uploads.length;
  // With 2 done and 1 failed the mark stays; with 3 of 3 done it goes, whereas the other panel
  // stays until its uploads are cleared. Past this line there is at least one upload, so the share
  // of the ring never divides by zero.
  if (isMark ? isComplete : uploads.length === 0) return null;
  // What is done needn't cover the files any more.
  const isOpen = chosenOpen ?? !(isMark || isComplete);
  // One failure decides the heading, even while other uploads are still running.
  const heading =
    failed > 0 ? "storage.exception" : isComplete ? "storage.upload-completed" : "storage.transfer-list";
  return (
    <section className={styles.panel} data-mark={isMark || undefined} aria-label={t("storage.transfer-list")}>
      <header className={styles.head}>
        {failed > 0 ? (
          <i className="i-hugeicons:alert-02" aria-hidden />
        ) : (
          <span className={styles.ring} style={{ "--share": done / uploads.length } as CSSProperties}>
            {isComplete && 100}
          </span>
        )}
        <strong role="status">{t(heading)}</strong>
        {!isComplete && failed === 0 && (
          <span className={styles.count}>
            {done}/{uploads.length}
          </span>
        )}
        <span className={styles.rest} />
        {failed > 0 && (
          <IconButton label={t("retry")} icon="i-hugeicons:refresh" onClick={() => manager.retry()} />
        )}
        <IconButton
          label={t("storage.transfer-list")}
          aria-expanded={isOpen}
          icon={isOpen ? "i-hugeicons:arrow-down-01" : "i-hugeicons:arrow-up-01"}
          onClick={() => setOpen(!isOpen)}
        />
        {done + failed === uploads.length && (
          <IconButton label={t("close")} icon="i-hugeicons:cancel-01" onClick={() => manager.clearAll()} />
        )}
      </header>
      {isOpen && (
        <LongList
          className={styles.list}
          style={{ height: uploads.length * rowHeight }}
          rows={uploads.map(recordOf)}
          drawRow={drawRow}
          heightGuess={rowHeight}
        />
      )}
    </section>
  );
}
