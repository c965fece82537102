import { createStore, get, type UseStore, values } from "idb-keyval";

/** Records that are kept on this machine, by their key. */
export interface KeyValueStore<Value> {
  get(key: string): Promise<Value | undefined>;
  values(): Promise<Value[]>;
  /** Writes some records and removes others. */
  change(entering: Iterable<readonly [key: string, value: Value]>, leaving?: Iterable<string>): Promise<void>;
}

/** Opens a store of the page's own database when it is first used. Outside a page there is none. */
export function openKeyValueStore<Value>(databaseName: string, storeName: string): KeyValueStore<Value> {
  if (!globalThis.indexedDB) return createMemoryStore();
  let opened: UseStore | undefined;
  const open = () => (opened ??= createStore(databaseName, storeName));
  return {
    get: (key) => get<Value>(key, open()),
    values: () => values<Value>(open()),
    change: (entering, leaving = []) =>
      open()("readwrite", (store) => {
        for (const key of leaving) store.delete(key);
        for (const [key, value] of entering) store.put(value, key);
        return new Promise((resolve, reject) => {
          store.transaction.oncomplete = () => resolve();
          store.transaction.onabort = () =>
            reject(store.transaction.error ?? new Error("Nothing was stored"));
        });
      }),
  };
}

/** Forgets everything with the program. */
export function createMemoryStore<Value>(): KeyValueStore<Value> {
  const records = new Map<string, Value>();
  return {
    get: async (key) => records.get(key),
    values: async () => [...records.values()],
    change: async (entering, leaving = []) => {
      for (const key of leaving) records.delete(key);
      for (const [key, value] of entering) records.set(key, value);
    },
  };
}
