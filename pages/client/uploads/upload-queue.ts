import { shallowEqual } from "#/base/equality";
import type { Disposable } from "#/base/lifetime";
import { ReactiveMap } from "#/base/reactive-map";
import { TaskQueue } from "#/base/task-queue";
import { generateUuid } from "#/base/uuid";
import { ConnectionError } from "../connection-error";
import { requireReadable } from "./require-readable";

/** A file on its way to where the cloud can read it. */
export interface Upload<Result = string> {
  readonly id: string;
  readonly file: File;
  readonly state: UploadState<Result>;
}

/** `result` is what the upload has to tell, such as the file's address. An interrupted upload has no `error`. */
export type UploadState<Result = string> =
  | { readonly kind: "waiting" }
  | UploadProgress
  | { readonly kind: "done"; readonly result: Result }
  | { readonly kind: "failed"; readonly error?: unknown };

type UploadProgress =
  | { readonly kind: "compressing" }
  | { readonly kind: "uploading"; readonly percent: number };

export function isUnderWay({ state: { kind } }: Upload<unknown>): boolean {
  return kind !== "done" && kind !== "failed";
}

/** Uploads one file, and tells on the way how it goes. */
export type RunUpload<Result = string> = (
  file: File,
  report: (progress: UploadProgress) => void,
  signal: AbortSignal,
) => Promise<Result>;

interface UploadQueueOptions {
  /** How many files are uploaded at the same time. */
  readonly atOnce?: number;
  /** Waits until a connection that broke off is worth another try. Without it such an upload fails. */
  readonly reconnect?: (signal: AbortSignal) => Promise<unknown>;
}

/** Uploads files in the order in which they came, and keeps each of them until it is removed. */
export class UploadQueue<Result = string> implements Disposable {
  /** By their ids, in the order in which they came. */
  readonly uploads = new ReactiveMap<string, Upload<Result>>([], {
    // Of a large file many parts arrive for each percent.
    equal: (a, b) => shallowEqual(a.state, b.state),
  });

  readonly #run: RunUpload<Result>;
  readonly #reconnect: UploadQueueOptions["reconnect"];
  readonly #slots: TaskQueue;
  /** One for each run that hasn't ended. Whatever an aborted one still tells is ignored. */
  readonly #runs = new Map<string, AbortController>();

  constructor(run: RunUpload<Result>, { atOnce = 3, reconnect }: UploadQueueOptions = {}) {
    this.#run = run;
    this.#reconnect = reconnect;
    this.#slots = new TaskQueue(atOnce);
  }

  add(files: readonly File[]): void {
    const uploads = files.map((file) => ({ id: generateUuid(), file, state: { kind: "waiting" } as const }));
    this.uploads.change(uploads.map((upload) => [upload.id, upload]));
    for (const upload of uploads) this.#start(upload);
  }

  /** Takes files whose upload was broken off in an earlier life of the page. They wait to be tried again. */
  addInterrupted(files: readonly File[]): void {
    this.uploads.change(
      files.map((file) => {
        const id = generateUuid();
        return [id, { id, file, state: { kind: "failed" } }];
      }),
    );
  }

  /** Uploads again what has failed. */
  retryFailed(ids: readonly string[] = this.#failed()): void {
    for (const id of ids) {
      const upload = this.uploads.peek(id);
      if (upload?.state.kind !== "failed") continue;
      this.uploads.set(id, { ...upload, state: { kind: "waiting" } });
      this.#start(upload);
    }
  }

  removeFailed(): void {
    this.remove(this.#failed());
  }

  /** Forgets uploads, and ends those that are under way. */
  remove(ids: readonly string[]): void {
    for (const id of ids) {
      this.#runs.get(id)?.abort();
      this.#runs.delete(id);
    }
    this.uploads.change([], ids);
  }

  clear(): void {
    this.remove([...this.uploads.keys()]);
  }

  dispose(): void {
    for (const run of this.#runs.values()) run.abort();
    this.uploads.dispose();
  }

  #failed(): readonly string[] {
    return [...this.uploads.values()].flatMap(({ id, state }) => (state.kind === "failed" ? id : []));
  }

  #start({ id, file }: Upload<Result>): void {
    const run = new AbortController();
    this.#runs.set(id, run);
    const report = (state: UploadState<Result>) => {
      if (!run.signal.aborted) this.uploads.set(id, { id, file, state });
    };
    void this.#slots.enqueue(async () => {
      if (run.signal.aborted) return;
      try {
        report({ kind: "done", result: await this.#upload(file, report, run.signal) });
      } catch (error) {
        if (!run.signal.aborted) console.warn(`[upload] ${file.name} could not be uploaded`, error);
        report({ kind: "failed", error });
      }
      if (this.#runs.get(id) === run) this.#runs.delete(id);
    });
  }

  async #upload(
    file: File,
    report: (state: UploadState<Result>) => void,
    signal: AbortSignal,
  ): Promise<Result> {
    for (;;) {
      report({ kind: "uploading", percent: 0 });
      try {
        return await this.#run(file, report, signal);
      } catch (error) {
        if (!(error instanceof ConnectionError)) throw error;
        // Browsers tell of a file that is gone as of a lost connection.
        await requireReadable(file);
        if (!this.#reconnect) throw error;
        report({ kind: "waiting" });
        await this.#reconnect(signal);
      }
    }
  }
}
