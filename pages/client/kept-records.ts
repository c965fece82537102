import { attempt } from "#/base/attempt";
import { tryParseJson } from "#/base/json";
import { noop } from "#/base/noop";
import { pageStorage, storedKeys } from "#/base/page-storage";
import {
  type KeyValueStore,
  openKeyValueStore,
  type RecordChanges,
  type UpdateStep,
} from "./key-value-store";

interface Places {
  readonly database?: KeyValueStore<unknown>;
  readonly storage?: Storage | undefined;
}

/** All that is kept shares one database of one form, so that no window ever waits for another to close it. */
const openDatabase = () => openKeyValueStore<unknown>("zavik-kept", "zavik-kept");

/**
 * What must outlive a program that is killed. Each owner begins its keys with a prefix of its own. The browser's database has
 * a record at once. Its storage, which writes up to a minute later, takes what the database refuses, and holds what earlier
 * versions have left, until that is changed.
 */
export class KeptRecords {
  readonly #database: KeyValueStore<unknown>;
  readonly #storage: Storage | undefined;

  constructor({ database = openDatabase(), storage = pageStorage("localStorage") }: Places = {}) {
    this.#database = database;
    this.#storage = storage;
    // A page that is about to end has no time to open it.
    database.get("").catch(noop);
  }

  async read(prefix: string): Promise<ReadonlyMap<string, unknown>> {
    let found: ReadonlyMap<string, unknown> = new Map();
    await this.update(prefix, (records) => {
      found = records;
      return {};
    });
    return found;
  }

  /** Begins to write before it returns, and never fails. Answers whether all of it is on the disk. */
  async change(changes: RecordChanges<object>): Promise<boolean> {
    try {
      await this.#database.change(changes.entering ?? [], changes.leaving);
      this.#dropFromStorage(changes);
      return true;
    } catch (error) {
      this.#writeToStorage(changes, error);
      return false;
    }
  }

  /** Shows the records whose keys begin so, and changes what the step answers before another window sees them. */
  async update(prefix: string, step: UpdateStep<unknown>): Promise<void> {
    let changes: RecordChanges<unknown> | undefined;
    const decide: UpdateStep<unknown> = (records) =>
      (changes = step(new Map([...records, ...this.#inStorage(prefix)])));
    try {
      await this.#database.update(prefix, decide);
      this.#dropFromStorage(changes);
    } catch (error) {
      this.#writeToStorage(changes ?? decide(new Map()), error);
    }
  }

  #inStorage(prefix: string): readonly (readonly [string, unknown])[] {
    const read = (key: string) => tryParseJson(this.#storage?.getItem(key) ?? "");
    return storedKeys(this.#storage, prefix).map((key) => [key, read(key)]);
  }

  #writeToStorage({ entering = [], leaving = [] }: RecordChanges<unknown>, reason: unknown): void {
    console.warn("[KeptRecords] the database refuses, and the storage takes its place", reason);
    for (const key of leaving) this.#storage?.removeItem(key);
    for (const [key, record] of entering) {
      attempt("[KeptRecords] nothing keeps a record", () =>
        this.#storage?.setItem(key, JSON.stringify(record)),
      );
    }
  }

  #dropFromStorage({ entering = [], leaving = [] }: RecordChanges<unknown> = {}): void {
    for (const key of [...leaving, ...entering.map(([key]) => key)]) this.#storage?.removeItem(key);
  }
}
