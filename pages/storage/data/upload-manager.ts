import { CachedLoader } from "#/base/cached-loader";
import { EventEmitter } from "#/base/event-emitter";
import type { Disposable } from "#/base/lifetime";
import { connectionReturns } from "#/pages/client/connection-returns";
import { type RunUpload, UploadQueue } from "#/pages/client/uploads/upload-queue";
import type { FolderFile } from "./dropped-files";
import { folderOf } from "./file-entry";
import { FreeNames } from "./free-names";
import type { ObjectStorage, StoredObject, UploadCheckpoint } from "./object-storage";

interface UploadTarget {
  /** Where the file would like to go. */
  readonly wish: string;
  /** Where it does go. Once it is known, it stays so: what a lost connection leaves unsure is sent there again. */
  path?: string;
  readonly checkpoint: UploadCheckpoint;
}

/**
 * Brings files into the user's storage, each under a name that nothing there has, and goes on by itself after a lost
 * connection.
 */
export class UploadManager implements Disposable {
  readonly events = new EventEmitter<{ complete: StoredObject }>();
  readonly names: FreeNames;

  readonly #storage: ObjectStorage;
  readonly #queue: UploadQueue<void>;
  readonly #targets = new WeakMap<File, UploadTarget>();
  readonly #folders: CachedLoader<string, void>;

  constructor(storage: ObjectStorage, reconnect = connectionReturns) {
    this.#storage = storage;
    this.names = new FreeNames(storage);
    this.#queue = new UploadQueue((...upload) => this.#upload(...upload), { reconnect });
    this.#folders = new CachedLoader((path) => this.#makeFolder(path));
  }

  /** Those that are waiting, under way, done or failed, in the order in which they came. */
  get uploads(): UploadQueue<void>["uploads"] {
    return this.#queue.uploads;
  }

  add(files: readonly FolderFile[], folder: string): void {
    // Among all files of the last weeks one wouldn't see how far these are.
    if ([...this.uploads.values()].every(({ state }) => state.kind === "done")) this.clearAll();
    const own = files.map(({ file, relativePath }) => {
      // The same file may come twice.
      const { name, type, lastModified } = file;
      const copy = new File([file], name, { type, lastModified });
      this.#targets.set(copy, { wish: folder + relativePath, checkpoint: { sent: [] } });
      return copy;
    });
    this.#folders.clear(); // those of earlier files may have been deleted since
    this.#queue.add(own);
  }

  retry(ids?: readonly string[]): void {
    this.#queue.retryFailed(ids);
  }

  /** Ends uploads and forgets them. Of what wasn't done nothing stays in the storage. */
  cancel(ids: readonly string[]): void {
    const uploads = ids.flatMap((id) => this.uploads.peek(id) ?? []);
    this.#queue.remove(ids);
    for (const { file, state } of uploads) {
      const { path, checkpoint } = this.#targets.get(file)!;
      if (path === undefined || state.kind === "done") continue;
      this.#storage
        .abandon(path, checkpoint)
        .catch((error: unknown) => console.warn("[UploadManager] something of an upload stays", error))
        .finally(() => this.names.release(path));
    }
  }

  clearAll(): void {
    this.cancel([...this.uploads.keys()]);
  }

  dispose(): void {
    this.#queue.dispose();
    this.events.dispose();
  }

  readonly #upload: RunUpload<void> = async (file, report, signal) => {
    const target = this.#targets.get(file)!;
    const path = (target.path ??= await this.names.claim(target.wish));
    await this.#folders.get(folderOf(path));
    if (signal.aborted) this.names.release(path);
    signal.throwIfAborted();
    const onProgress = (percent: number) => report({ kind: "uploading", percent });
    await this.#storage.upload(path, file, { checkpoint: target.checkpoint, onProgress, signal });
    this.names.release(path);
    this.events.emit("complete", { path, size: file.size, changedAt: new Date() });
  };

  /** So that the folder stays when its last file has gone. */
  async #makeFolder(path: string): Promise<void> {
    if (path === "/") return;
    await this.#folders.get(folderOf(path));
    await this.#storage.put(path, new Blob([], { type: "application/x-directory" }));
  }
}
