import { attempt } from "#/base/attempt";
import { tryParseJson } from "#/base/json";
import { noop } from "#/base/noop";
import { pageStorage, storedKeys } from "#/base/page-storage";
import { fieldsOf } from "#/base/read-fields";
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

/** Whether nobody sees the page any more, which may then be about to go. */
let isLeft = false;
for (const [name, isLeaving] of [
  ["pagehide", true],
  ["pageshow", false],
] as const) {
  globalThis.addEventListener?.(name, () => (isLeft = isLeaving), { capture: true });
}
const isPageHidden = () => isLeft || globalThis.document?.visibilityState === "hidden";

/**
 * What must outlive a program that is killed. Each owner begins its keys with a prefix of its own. The browser's database has
 * a record at once, but may drop what it is still taking when the page goes. The browser's storage is the reverse: it takes
 * the last word of a page, and writes it up to a minute later. So it has, too, what is changed while nobody sees the page, what
 * the database refuses, and what earlier versions have left: each until the database has it.
 */
export class KeptRecords {
  readonly #database: KeyValueStore<unknown>;
  readonly #storage: Storage | undefined;
  /** What is written together once this task ends: hundreds of files may change at once, and each would open the database. */
  #gathered: Gathered | undefined;

  constructor({ database = openDatabase(), storage = pageStorage("localStorage") }: Places = {}) {
    this.#database = database;
    this.#storage = storage;
    // A page that is about to go has no time to open it.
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

  /** Begins to write in this task, and never fails. Answers whether all of it is on the disk. */
  async change(changes: RecordChanges<unknown>): Promise<boolean> {
    const dated = withDate(changes);
    const isHidden = isPageHidden();
    if (isHidden) this.#writeToStorage(dated);
    try {
      await this.#write(dated);
      this.#dropFromStorage(dated);
      return true;
    } catch (error) {
      warn(error);
      if (!isHidden) this.#writeToStorage(dated);
      return false;
    }
  }

  /** Shows the records whose keys begin so, and changes what the step answers before another window sees them. */
  async update(prefix: string, step: UpdateStep<unknown>): Promise<void> {
    let changes: DatedChanges | undefined;
    const decide: UpdateStep<unknown> = (records) =>
      (changes = withDate(step(newestOf([...records, ...this.#inStorage(prefix)]))));
    this.#gathered = undefined;
    try {
      await Promise.resolve(); // so that it follows what was changed before it
      await this.#database.update(prefix, decide);
      if (changes) this.#dropFromStorage(changes);
    } catch (error) {
      warn(error);
      if (!changes) decide(new Map());
      this.#writeToStorage(changes!);
    }
  }

  #write({ entering, leaving }: DatedChanges): Promise<void> {
    const { records, isWritten } = (this.#gathered ??= this.#gather());
    for (const key of leaving) records.set(key, undefined);
    for (const [key, record] of entering) records.set(key, record);
    return isWritten;
  }

  #gather(): Gathered {
    const records = new Map<string, DatedRecord | undefined>();
    const isWritten = Promise.resolve().then(() => {
      if (this.#gathered?.records === records) this.#gathered = undefined;
      const entering = [...records].flatMap(([key, record]) => (record ? [[key, record] as const] : []));
      return this.#database.change(
        entering,
        [...records.keys()].filter((key) => !records.get(key)),
      );
    });
    return { records, isWritten };
  }

  #inStorage(prefix: string): readonly (readonly [string, unknown])[] {
    const read = (key: string) => tryParseJson(this.#storage?.getItem(key) ?? "");
    return storedKeys(this.#storage, prefix).map((key) => [key, read(key)]);
  }

  #writeToStorage({ entering, leaving }: DatedChanges): void {
    for (const key of leaving) this.#storage?.removeItem(key);
    for (const [key, record] of entering) {
      attempt("[KeptRecords] the storage takes no record", () =>
        this.#storage?.setItem(key, JSON.stringify(record)),
      );
    }
  }

  #dropFromStorage({ entering, leaving }: DatedChanges): void {
    for (const key of [...leaving, ...entering.map(([key]) => key)]) this.#storage?.removeItem(key);
  }
}

interface Gathered {
  /** Nothing for one that is to go. */
  readonly records: Map<string, DatedRecord | undefined>;
  readonly isWritten: Promise<void>;
}

/** A record as it is stored. Earlier versions have stored it by itself. */
interface DatedRecord {
  readonly record: unknown;
  readonly keptAt: number;
}

type DatedChanges = Required<RecordChanges<DatedRecord>>;

function withDate({ entering = [], leaving = [] }: RecordChanges<unknown>): DatedChanges {
  const keptAt = Date.now();
  return { entering: entering.map(([key, record]) => [key, { record, keptAt }]), leaving };
}

/** Of a record that is in both places, the storage may have an older one: what leaves it is on the disk for a while, too. */
function newestOf(entries: readonly (readonly [key: string, stored: unknown])[]): Map<string, unknown> {
  const dated = entries.map(([key, stored]): [string, DatedRecord] => {
    const { record, keptAt } = fieldsOf(stored);
    return [key, typeof keptAt === "number" ? { record, keptAt } : { record: stored, keptAt: 0 }];
  });
  const byAge = dated.toSorted(([, a], [, b]) => a.keptAt - b.keptAt);
  return new Map(byAge.map(([key, { record }]) => [key, record]));
}

function warn(error: unknown): void {
  console.warn("[KeptRecords] the database refuses, and the storage takes its place", error);
}
