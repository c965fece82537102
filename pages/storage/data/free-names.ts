import { freeNameCandidates } from "./entry-name";
import { folderOf, nameOf } from "./file-entry";
import type { ObjectStorage } from "./object-storage";

/** Finds names for new files that no other has, neither in the storage nor on its way there. */
export class FreeNames {
  readonly #storage: ObjectStorage;
  readonly #claimed = new Set<string>();

  constructor(storage: ObjectStorage) {
    this.#storage = storage;
  }

  /** Answers where a file can go that would like to go to `wish`. Nobody else gets this path until it is released. */
  async claim(wish: string): Promise<string> {
    const wishedName = nameOf(wish);
    for (const name of freeNameCandidates(wishedName)) {
      const path = folderOf(wish) + name;
      if (this.#claimed.has(path)) continue;
      this.#claimed.add(path);
      try {
        const { objects } = await this.#storage.list({ prefix: path, limit: 1 });
        if (objects[0]?.path !== path) return path;
      } catch (error) {
        this.#claimed.delete(path);
        throw error;
      }
      this.#claimed.delete(path);
    }
    throw new Error(`Cannot upload "${wishedName}": too many files with similar names`);
  }

  /** The file is there, or won't come. */
  release(path: string): void {
    this.#claimed.delete(path);
  }
}
