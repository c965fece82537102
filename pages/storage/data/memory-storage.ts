import type { ObjectPage, ObjectQuery, ObjectStorage, StoredObject, UploadOptions } from "./object-storage";

/** An object storage for tests, which keeps everything in memory. */
export class MemoryStorage implements ObjectStorage {
  readonly objects = new Map<string, Blob>();
  /** Paths that it refuses to delete. */
  readonly locked = new Set<string>();
  isFull = false;

  constructor(texts: Readonly<Record<string, string>> = {}) {
    for (const [path, text] of Object.entries(texts)) this.objects.set(path, new Blob([text]));
  }

  async list({ prefix, isFlat, from = "", limit }: ObjectQuery): Promise<ObjectPage> {
    const found = new Map<string, StoredObject | undefined>();
    for (const [path, { size }] of [...this.objects].toSorted(([a], [b]) => (a < b ? -1 : 1))) {
      if (!path.startsWith(prefix)) continue;
      const end = isFlat ? path.indexOf("/", prefix.length) : -1;
      const name = end < 0 ? path : path.slice(0, end + 1);
      if (name > from) found.set(name, end < 0 ? { path, size, changedAt: new Date(0) } : undefined);
    }
    const page = [...found].slice(0, limit);
    return {
      objects: page.flatMap(([, object]) => object ?? []),
      folders: page.flatMap(([name, object]) => (object ? [] : name)),
      next: found.size > limit ? page.at(-1)![0] : undefined,
    };
  }

  async upload(path: string, file: Blob, { signal }: UploadOptions): Promise<void> {
    await this.put(path, file);
    signal.throwIfAborted();
  }

  async abandon(path: string): Promise<void> {
    this.objects.delete(path);
  }

  async put(path: string, content: Blob): Promise<void> {
    this.objects.set(path, content);
  }

  async copy(from: string, to: string): Promise<void> {
    const object = this.objects.get(from);
    if (!object) throw new Error(`There is no ${from}`);
    this.objects.set(to, object);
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
}
