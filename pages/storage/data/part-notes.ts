import { needed, recordReader, textOf } from "#/base/read-fields";
import type { Machine } from "./machine";
import type { ObjectStorage } from "./object-storage";
import { persevere } from "./persevere";

const readNote = recordReader({
  path: needed(textOf),
  uploadId: needed(textOf),
  windowId: needed(textOf),
});

/**
 * Knows on this machine which uploads have parts in the storage. Nobody sees these there, and they are paid for: so what a page
 * has left that ended is removed by the next one.
 */
export class PartNotes {
  readonly #storage: ObjectStorage;
  readonly #machine: Machine;
  readonly #prefix: string;

  constructor(storage: ObjectStorage, userId: string, machine: Machine) {
    this.#storage = storage;
    this.#machine = machine;
    this.#prefix = `zavik-storage-parts:${userId}:`;
  }

  /** Ends when it is on the disk. `id` names the file among all. */
  async write(id: string, path: string, uploadId: string): Promise<void> {
    const { kept, windowId } = this.#machine;
    await kept.change({ entering: [[this.#prefix + id, { path, uploadId, windowId }]] });
  }

  /** Its upload is complete, or nothing is left of it. */
  remove(id: string): void {
    void this.#machine.kept.change({ leaving: [this.#prefix + id] });
  }

  /** Removes the parts that no open window sends any more. */
  async removeLeft(signal: AbortSignal): Promise<void> {
    const records = await this.#machine.kept.read(this.#prefix);
    if (records.size === 0) return;
    const windows = await this.#machine.openWindows();
    for (const [key, record] of records) {
      const note = readNote(record);
      if (note && windows.has(note.windowId)) continue;
      try {
        if (note)
          await persevere(() => this.#storage.removeParts(note.path, note.uploadId), this.#machine, signal);
        await this.#machine.kept.change({ leaving: [key] });
      } catch (error) {
        signal.throwIfAborted();
        console.warn("[storage] parts of an earlier upload stay until the next start", error);
      }
    }
  }
}
