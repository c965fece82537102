import type { Dispose } from "#/base/lifetime";
import { noop } from "#/base/noop";
import { takeName } from "#/pages/client/take-name";
import { freeNameCandidates } from "./entry-name";
import { folderOf, nameOf } from "./file-entry";
import type { Machine } from "./machine";
import type { ObjectStorage } from "./object-storage";

/** Windows hold it as long as they bring a file to this path. */
export const uploadName = (path: string) => `cloud file ${path}`;

/** Finds names for new files that no other has, neither in the storage nor on its way there from any window. */
export class FreeNames {
  readonly #storage: ObjectStorage;
  readonly #takeName: Machine["takeName"];
  /** What lets other windows use a path again. */
  readonly #claimed = new Map<string, Dispose>();

  constructor(storage: ObjectStorage, machine: Pick<Machine, "takeName"> = { takeName }) {
    this.#storage = storage;
    this.#takeName = machine.takeName;
  }

  /** Answers where a file can go that would like to go to `wish`. Nobody else gets this path until it is released. */
  async claim(wish: string): Promise<string> {
    const wishedName = nameOf(wish);
    for (const name of freeNameCandidates(wishedName)) {
      const path = folderOf(wish) + name;
      if (this.#claimed.has(path)) continue;
      this.#claimed.set(path, noop);
      try {
        if (await this.#isFree(path)) return path;
      } catch (error) {
        this.release(path);
        throw error;
      }
      this.release(path);
    }
    throw new Error(`Cannot upload "${wishedName}": too many files with similar names`);
  }

  /** The file is there, or won't come. */
  release(path: string): void {
    this.#claimed.get(path)?.();
    this.#claimed.delete(path);
  }

  async #isFree(path: string): Promise<boolean> {
    const giveBack = await this.#takeName(uploadName(path));
    if (!giveBack) return false;
    this.#claimed.set(path, giveBack);
    const { objects } = await this.#storage.list({ prefix: path, limit: 1 });
    return objects[0]?.path !== path;
  }
}
