import { CachedLoader } from "#/base/cached-loader";
import { EventEmitter } from "#/base/event-emitter";
import type { Disposable } from "#/base/lifetime";
import { noop } from "#/base/noop";
import { generateUuid } from "#/base/uuid";
import { type RunUpload, UploadQueue } from "#/pages/client/uploads/upload-queue";
import type { FolderFile } from "./dropped-files";
import { EntryNameError } from "./entry-name";
import { folderOf } from "./file-entry";
import { FreeNames } from "./free-names";
import type { Machine } from "./machine";
import type { ObjectStorage, StoredObject, UploadCheckpoint } from "./object-storage";
import { PartNotes } from "./part-notes";
import { persevere } from "./persevere";

interface UploadTarget {
  readonly id: string;
  /** Where the file would like to go. */
  readonly wish: string;
  /** Where it does go. Once it is known, it stays so: what a lost connection leaves unsure is sent there again. */
  path?: string | undefined;
  checkpoint: UploadCheckpoint;
  /** This machine knows that there are parts. */
  hasNote?: boolean;
  /** Ends when nothing of the file is on its way any more. */
  run?: Promise<void>;
}

/**
 * Brings files into the user's storage, each under a name that nothing there has, and goes on by itself after a lost
 * connection.
 */
export class UploadManager implements Disposable {
  readonly events = new EventEmitter<{ complete: StoredObject }>();
  readonly names: FreeNames;

  readonly #storage: ObjectStorage;
  readonly #machine: Machine;
  readonly #notes: PartNotes;
  readonly #queue: UploadQueue<void>;
  readonly #targets = new WeakMap<File, UploadTarget>();
  readonly #folders: CachedLoader<string, void>;
  readonly #ending = new AbortController();

  constructor(storage: ObjectStorage, userId: string, machine: Machine) {
    this.#storage = storage;
    this.#machine = machine;
    this.names = new FreeNames(storage, machine);
    this.#notes = new PartNotes(storage, userId, machine);
    this.#queue = new UploadQueue((...upload) => this.#run(...upload), { reconnect: machine.reconnect });
    this.#folders = new CachedLoader((path) => this.#makeFolder(path));
    this.#notes.removeLeft(this.#ending.signal).catch(noop); // the next start goes on
  }

  /** Those that are waiting, under way, done or failed, in the order in which they came. */
  get uploads(): UploadQueue<void>["uploads"] {
    return this.#queue.uploads;
  }

  add(files: readonly FolderFile[], folder: string): void {
    // Among all files of the last weeks one wouldn't see how far these are.
    if ([...this.uploads.values()].every(({ state }) => state.kind === "done")) void this.clearAll();
    const own = files.map(({ file, relativePath }) => {
      // The same file may come twice.
      const { name, type, lastModified } = file;
      const copy = new File([file], name, { type, lastModified });
      this.#targets.set(copy, { id: generateUuid(), wish: folder + relativePath, checkpoint: { sent: [] } });
      return copy;
    });
    this.#folders.clear(); // those of earlier files may have been deleted since
    this.#queue.add(own);
  }

  retry(ids?: readonly string[]): void {
    this.#queue.retryFailed(ids);
  }

  /** Ends uploads and forgets them. Settles when nothing stays in the storage of what wasn't done. */
  async cancel(ids: readonly string[]): Promise<void> {
    const uploads = ids.flatMap((id) => this.uploads.peek(id) ?? []);
    this.#queue.remove(ids);
    const undone = uploads.filter(({ state }) => state.kind !== "done");
    await Promise.all(undone.map(({ file }) => this.#takeBack(file)));
  }

  clearAll(): Promise<void> {
    return this.cancel([...this.uploads.keys()]);
  }

  dispose(): void {
    this.#ending.abort();
    this.#queue.dispose();
    this.events.dispose();
  }

  readonly #run: RunUpload<void> = (file, report, signal) => {
    const target = this.#targets.get(file)!;
    const run = this.#upload(file, target, (percent) => report({ kind: "uploading", percent }), signal);
    target.run = run.catch(noop);
    return run;
  };

  async #upload(
    file: File,
    target: UploadTarget,
    onProgress: (percent: number) => void,
    signal: AbortSignal,
  ): Promise<void> {
    const path = (target.path ??= await this.names.claim(target.wish));
    signal.throwIfAborted();
    await this.#folders.get(folderOf(path));
    signal.throwIfAborted();
    try {
      const { checkpoint } = target;
      const onBegin = (uploadId: string) => {
        target.hasNote = true;
        return this.#notes.write(target.id, path, uploadId);
      };
      await this.#storage.upload(path, file, { checkpoint, onProgress, onBegin, signal });
      signal.throwIfAborted(); // whoever gave it up takes it back
    } catch (error) {
      if (!(error instanceof EntryNameError)) throw error;
      // Somebody on another machine had the same name in mind.
      await this.#storage.takeBack(path, file, target.checkpoint);
      this.#forget(target);
      return this.#upload(file, target, onProgress, signal);
    }
    this.#forget(target);
    this.events.emit("complete", { path, size: file.size, changedAt: new Date() });
  }

  async #takeBack(file: File): Promise<void> {
    const target = this.#targets.get(file)!;
    await target.run;
    const { path, checkpoint } = target;
    if (path === undefined) return;
    try {
      await persevere(
        () => this.#storage.takeBack(path, file, checkpoint),
        this.#machine,
        this.#ending.signal,
      );
      this.#forget(target);
    } catch (error) {
      console.warn("[UploadManager] something of an upload stays", error);
      this.names.release(path);
    }
  }

  /** The file is where it should be, or nothing of it is there. */
  #forget(target: UploadTarget): void {
    if (target.hasNote) this.#notes.remove(target.id);
    if (target.path !== undefined) this.names.release(target.path);
    Object.assign(target, { hasNote: false, path: undefined, checkpoint: { sent: [] } });
  }

  /** So that the folder stays when its last file has gone. */
  async #makeFolder(path: string): Promise<void> {
    if (path === "/") return;
    await this.#folders.get(folderOf(path));
    await this.#storage.put(path, new Blob([], { type: "application/x-directory" }));
  }
}
