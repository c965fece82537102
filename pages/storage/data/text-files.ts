/*
 * Stores a text as a plain-text object and hands back its path, size and time. A new file first
 * claims a free path, which may differ from the one asked for, and holds that claim while it is
 * written. An update under the same name writes over the file in place; under another name it
 * creates a file, then deletes the former one.
 */
import { refusalToDelete } from "./change-entries";
import { checkEntryName } from "./entry-name";
import { folderOf, nameOf } from "./file-entry";
import type { FreeNames } from "./free-names";
import type { ObjectStorage, StoredObject } from "./object-storage";

/** Writes texts into the storage, each under a name that nothing there has. */
export class TextFiles {
  readonly #storage: ObjectStorage;
  readonly #names: FreeNames;

  constructor(storage: ObjectStorage, names: FreeNames) {
    this.#storage = storage;
    this.#names = names;
  }

  async create(folder: string, name: string, content: string): Promise<StoredObject> {
    checkEntryName(name);
    const path = await this.#names.claim(folder + name);
    try {
      return await this.#put(path, content);
    } finally {
      // Released after a failed write too, so that the name doesn't stay claimed.
      this.#names.release(path);
    }
  }

  /** Another name makes another file, and then the former one goes. */
  async update(path: string, name: string, content: string): Promise<StoredObject> {
    if (name === nameOf(path)) return this.#put(path, content);
    const written = await this.create(folderOf(path), name, content);
    // Only now, so a failed write leaves the former file untouched.
    const kept = await this.#storage.delete([path]);
    if (kept.length > 0) throw refusalToDelete(kept);
    return written;
  }

  async #put(path: string, content: string): Promise<StoredObject> {
    const file = new Blob([content], { type: "text/plain" });
    await this.#storage.put(path, file);
    // The size counts UTF-8 bytes, not characters: "é" gives 2.
    return { path, size: file.size, changedAt: new Date() };
  }
}
