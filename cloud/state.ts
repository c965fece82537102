import { mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { CloudState } from "./service";

const saveAfter = 100; // milliseconds

/**
 * The records of all services, each in a file of its own that is written beside the old one and then takes its place:
 * what was saved survives a kill at any moment.
 */
export class FileState implements CloudState {
  readonly #folder: string;
  readonly #collections = new Map<string, SavedCollection<unknown>>();
  #timer: NodeJS.Timeout | undefined;
  #closed = false;

  constructor(folder: string) {
    this.#folder = folder;
  }

  collection<T>(name: string, userId?: string): Map<string, T> {
    const owner = userId === undefined ? "shared" : join("users", folderName(userId));
    const folder = join(this.#folder, owner, folderName(name));
    let collection = this.#collections.get(folder);
    if (!collection) {
      collection = new SavedCollection(folder, () => this.#saveSoon());
      this.#collections.set(folder, collection);
    }
    return collection as SavedCollection<T>;
  }

  save(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    for (const collection of this.#collections.values()) collection.save();
  }

  /** Saves once more. What a late reply still changes is not written, for the folder may be gone. */
  close(): void {
    this.save();
    this.#closed = true;
  }

  #saveSoon(): void {
    if (this.#closed) return;
    this.#timer ??= setTimeout(() => this.save(), saveAfter).unref();
  }
}

/** The files are numbered in the order in which their records came. */
class SavedCollection<T> extends Map<string, T> {
  readonly #folder: string;
  readonly #onChange: () => void;
  readonly #files = new Map<string, number>();
  readonly #changed = new Set<string>();
  #obsoleteFiles: number[] = [];
  #lastFile = 0;

  constructor(folder: string, onChange: () => void) {
    super();
    this.#folder = folder;
    this.#onChange = onChange;
    mkdirSync(folder, { recursive: true });
    const files = readdirSync(folder).filter((name) => name.endsWith(".json"));
    for (const file of files.map((name) => parseInt(name)).toSorted((a, b) => a - b)) {
      const { id, record } = JSON.parse(readFileSync(this.#path(file), "utf8")) as { id: string; record: T };
      this.delete(id); // a kill came between the record's new file and the end of its old one
      super.set(id, record);
      this.#files.set(id, file);
      this.#lastFile = file;
    }
  }

  override set(id: string, record: T): this {
    super.set(id, record);
    this.#changed.add(id);
    this.#onChange();
    return this;
  }

  override delete(id: string): boolean {
    const file = this.#files.get(id);
    if (file !== undefined) {
      this.#files.delete(id);
      this.#obsoleteFiles.push(file);
      this.#onChange();
    }
    this.#changed.delete(id);
    return super.delete(id);
  }

  override clear(): void {
    for (const id of [...this.keys()]) this.delete(id);
  }

  save(): void {
    for (const id of this.#changed) {
      const file = this.#files.get(id) ?? ++this.#lastFile;
      this.#files.set(id, file);
      writeFileSync(`${this.#path(file)}.new`, JSON.stringify({ id, record: this.get(id) }));
      renameSync(`${this.#path(file)}.new`, this.#path(file));
    }
    this.#changed.clear();
    for (const file of this.#obsoleteFiles) rmSync(this.#path(file), { force: true });
    this.#obsoleteFiles = [];
  }

  #path(file: number): string {
    return join(this.#folder, `${file}.json`);
  }
}

/** Names may hold ids that came from a client. */
function folderName(name: string): string {
  return encodeURIComponent(name).replaceAll(".", "%2E");
}
