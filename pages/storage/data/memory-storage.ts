/*
 * Holds blobs in one map by path and gives listings from a sorted copy of it. Uploads and copies
 * both end in `put`, which refuses a taken path if the write is to be new. A copy puts the same
 * Blob under a second path, and since tags go by the Blob itself, both paths show the same tag.
 */
import { EntryNameError } from "./entry-name";
import { nameOf } from "./file-entry";
import type {
  ListedObject,
  ObjectPage,
  ObjectQuery,
  ObjectStorage,
  UploadOptions,
  WriteOptions,
} from "./object-storage";

/** An object storage for tests, which keeps everything in memory. */
export class MemoryStorage implements ObjectStorage {
  readonly objects = new Map<string, Blob>();
  /** Paths that it refuses to delete. */
  readonly locked = new Set<string>();
  isFull = false;
  readonly #tags = new WeakMap<Blob, string>();
  #lastTag = 0;

  constructor(texts: Readonly<Record<string, string>> = {}) {
    for (const [path, text] of Object.entries(texts)) this.objects.set(path, new Blob([text]));
  }

  async list({ prefix, isFlat, from = "", limit }: ObjectQuery): Promise<ObjectPage> {
    const found = new Map<string, ListedObject | undefined>();
    // The map has the order of insertion, but paging needs sorted names, as the next page begins
    // after the last name of this one.
    for (const [path, content] of [...this.objects].toSorted(([a], [b]) => (a < b ? -1 : 1))) {
      if (!path.startsWith(prefix)) continue;
      // With the prefix "/photos/", the path "/photos/2024/lake.jpg" has its next slash at 12 and
      // is found as the folder "/photos/2024/". Further files in there set the same key again, so
      // the folder counts once.
      const end = isFlat ? path.indexOf("/", prefix.length) : -1;
      const name = end < 0 ? path : path.slice(0, end + 1);
      const object = { path, size: content.size, changedAt: new Date(0), tag: this.#tagOf(content) };
      // Strictly greater, since `from` is the last name of the page before and would otherwise
      // come twice.
      if (name > from) found.set(name, end < 0 ? object : undefined);
    }
    const page = [...found].slice(0, limit);
    return {
      objects: page.flatMap(([, object]) => object ?? []),
      folders: page.flatMap(([name, object]) => (object ? [] : name)),
      next: found.size > limit ? page.at(-1)![0] : undefined,
    };
  }

  async upload(path: string, file: Blob, { signal }: UploadOptions): Promise<void> {
    // The same Blob at this path means that an earlier try got through, so it may be written
    // again. Another Blob there is refused.
    await this.put(path, file, { isNew: this.objects.get(path) !== file });
    // The file is already stored when an abort is noticed, so `takeBack` has something to remove.
    signal.throwIfAborted();
  }

  async takeBack(path: string, file: Blob): Promise<void> {
    if (this.objects.get(path) === file) this.objects.delete(path);
  }

  async removeParts(): Promise<void> {}

  async put(path: string, content: Blob, { isNew = false }: WriteOptions = {}): Promise<void> {
    if (isNew && this.objects.has(path)) throw new EntryNameError("taken", nameOf(path));
    this.objects.set(path, content);
  }

  async copy(from: string, to: string, options?: WriteOptions): Promise<void> {
    const object = this.objects.get(from);
    if (!object) throw new Error(`There is no ${from}`);
    await this.put(to, object, options);
  }

  async delete(paths: readonly string[]): Promise<readonly string[]> {
    for (const path of paths) if (!this.locked.has(path)) this.objects.delete(path);
    return paths.filter((path) => this.locked.has(path));
  }

  async link(path: string): Promise<string> {
    return `https://files.test${path}`;
  }

  previewLink(path: string): Promise<string> {
    return this.link(path);
  }

  #tagOf(content: Blob): string {
    const tag = this.#tags.get(content) ?? String(++this.#lastTag);
    this.#tags.set(content, tag);
    return tag;
  }
}
