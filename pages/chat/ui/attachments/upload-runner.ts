/*
 * Keeps running uploads in step with a list that its owner holds. The owner passes the list to
 * follow() whenever it changes, and reports travel back by id for the owner to put into the list.
 * The runner itself stores no upload states, only an abort controller for each run.
 */
import type { Disposable } from "#/base/lifetime";
import { detectPaymentRequired } from "#/pages/client/payment-required";
import { compressImage, needsImageCompression } from "#/pages/client/uploads/compress-image";
import { uploadFile } from "#/pages/client/uploads/upload-file";
import { uploadErrorMessage } from "#/pages/client/uploads/upload-request";
import { fileNameOf, isUnderWay, type Upload, type UploadState } from "./upload";

/** Uploads one file and tells how it goes. Ends with "done" or "failed", or says nothing more once it is aborted. */
type RunUpload = (upload: Upload, report: (state: UploadState) => void, signal: AbortSignal) => Promise<void>;

/** Carries out what a list of uploads asks for: begins those that are new in it, and aborts those that have left it. */
export class UploadRunner implements Disposable {
  readonly #report: (id: string, state: UploadState) => void;
  readonly #run: RunUpload;
  readonly #running = new Map<string, AbortController>();

  constructor(report: (id: string, state: UploadState) => void, run = uploadAttachment) {
    this.#report = report;
    this.#run = run;
  }

  follow(uploads: readonly Upload[]): void {
    // Finished and failed uploads count as having left. A retry therefore needs one call with the
    // failed state before the one with the start state; otherwise the id is still in the map and
    // no new run begins.
    const underWay = new Map(uploads.filter(isUnderWay).map((upload) => [upload.id, upload]));
    for (const [id, running] of this.#running) {
      if (underWay.has(id)) continue;
      running.abort();
      this.#running.delete(id);
    }
    for (const [id, upload] of underWay) {
      if (this.#running.has(id)) continue;
      const running = new AbortController();
      // Entered before the run starts, because a run can report "compressing" synchronously, and a
      // listener that calls follow() from there would otherwise start the same upload twice.
      this.#running.set(id, running);
      const report = (state: UploadState) => {
        // Silences whatever an aborted run still says, including the "failed" that its abort error
        // leads to.
        if (!running.signal.aborted) this.#report(id, state);
      };
      void this.#run(upload, report, running.signal);
    }
  }

  dispose(): void {
    this.follow([]);
  }
}

const uploadAttachment: RunUpload = async (upload, report, signal) => {
  const original = { file: upload.file, fileName: fileNameOf(upload.file) };
  try {
    if (needsImageCompression(original)) report({ kind: "compressing" });
    const { file, fileName } = await compressImage(original, signal);
    const onProgress = (percent: number) => report({ kind: "uploading", percent });
    onProgress(0);
    report({ kind: "done", url: await uploadFile(file, fileName, { signal, onProgress }) });
  } catch (error) {
    if (!signal.aborted) console.warn(`[upload] ${original.fileName} could not be uploaded`, error);
    const isPaymentRequired = detectPaymentRequired(error) !== undefined;
    report({ kind: "failed", message: uploadErrorMessage(error), isPaymentRequired });
  }
};
