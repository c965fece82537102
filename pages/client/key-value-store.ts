import { createStore, get, type UseStore, values } from "idb-keyval";
import { noop } from "#/base/noop";

/** Records that are kept on this machine, by their key. */
export interface KeyValueStore<Value> {
  get(key: string): Promise<Value | undefined>;
  values(): Promise<Value[]>;
  /** Writes some records and removes others. */
  change(
    entering: readonly (readonly [key: string, value: Value])[],
    leaving?: readonly string[],
  ): Promise<void>;
  /** Shows the records whose keys begin so, and changes what the step answers before another window sees them. */
  update(prefix: string, step: UpdateStep<Value>): Promise<void>;
}

export interface RecordChanges<Value> {
  readonly entering?: readonly (readonly [key: string, value: Value])[];
  readonly leaving?: readonly string[];
}

export type UpdateStep<Value> = (records: ReadonlyMap<string, Value>) => RecordChanges<Value>;

/** Opens a store of the page's own database when it is first used. Outside a page there is none. */
export function openKeyValueStore<Value>(databaseName: string, storeName: string): KeyValueStore<Value> {
  if (!globalThis.indexedDB) return createMemoryStore();
  let opened: UseStore | undefined;
  const open = () => (opened ??= openPatiently(databaseName, storeName));
  // A database that is forbidden throws at once.
  return {
    get: async (key) => get<Value>(key, open()),
    values: async () => values<Value>(open()),
    change: async (entering, leaving = []) =>
      open()("readwrite", (store) => {
        write(store, { entering, leaving });
        return whenStored(store);
      }),
    update: async (prefix, step) =>
      open()("readwrite", (store) => {
        const range = IDBKeyRange.bound(prefix, `${prefix}\uffff`);
        const keys = store.getAllKeys(range);
        const records = store.getAll(range);
        // The answers come in this order.
        records.onsuccess = () => {
          const values = records.result as Value[];
          write(store, step(new Map((keys.result as string[]).map((key, index) => [key, values[index]!]))));
        };
        return whenStored(store);
      }),
  };
}

/**
 * When the page before this one has gone while it used the same database, browsers may leave our request lying until they
 * hear another one. So we ask again until it is answered.
 */
function openPatiently(databaseName: string, storeName: string): UseStore {
  const use = createStore(databaseName, storeName);
  const askAgain = () => void createStore(databaseName, storeName)("readonly", noop).catch(noop);
  return (mode, step) => {
    const timer = setInterval(askAgain, 1000);
    return use(mode, step).finally(() => clearInterval(timer));
  };
}

/** So many records are handed over in one go: thousands would stop the page. */
const stepLength = 1000;

/** All of it or nothing. */
function write<Value>(store: IDBObjectStore, { entering = [], leaving = [] }: RecordChanges<Value>): void {
  const requests = [
    ...leaving.map((key) => () => store.delete(key)),
    ...entering.map(
      ([key, value]) =>
        () =>
          store.put(value, key),
    ),
  ];
  const handOver = (start: number) => {
    const sent = requests.slice(start, start + stepLength).map((send) => send());
    const next = start + stepLength;
    if (next < requests.length) sent.at(-1)!.onsuccess = () => handOver(next);
    // Otherwise it waits for the page to hear of each record, and one that ends now never does.
    else store.transaction.commit();
  };
  handOver(0);
}

function whenStored({ transaction }: IDBObjectStore): Promise<void> {
  return new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error ?? new Error("Nothing was stored"));
  });
}

/** Forgets everything with the program. */
export function createMemoryStore<Value>(records = new Map<string, Value>()): KeyValueStore<Value> {
  const write = ({ entering = [], leaving = [] }: RecordChanges<Value>) => {
    for (const key of leaving) records.delete(key);
    for (const [key, value] of entering) records.set(key, value);
  };
  return {
    get: async (key) => records.get(key),
    values: async () => [...records.values()],
    change: async (entering, leaving = []) => write({ entering, leaving }),
    update: async (prefix, step) =>
      write(step(new Map([...records].filter(([key]) => key.startsWith(prefix))))),
  };
}
