import { createStore, get, type UseStore, values } from "idb-keyval";

/** Records that are kept on this machine, by their key. */
export interface KeyValueStore<Value> {
  get(key: string): Promise<Value | undefined>;
  values(): Promise<Value[]>;
  /** Writes and removes in one step: all of it or nothing. */
  change(entering: Iterable<readonly [key: string, value: Value]>, leaving?: Iterable<string>): Promise<void>;
}

/** Opens a store of the page's own database when it is first used. */
export function openKeyValueStore<Value>(databaseName: string, storeName: string): KeyValueStore<Value> {
  let opened: UseStore | undefined;
  const open = () => (opened ??= createStore(databaseName, storeName));
  return {
    get: async (key) => get<Value>(key, open()),
    values: async () => values<Value>(open()),
    change: async (entering, leaving = []) =>
      open()("readwrite", (store) => {
        for (const key of leaving) store.delete(key);
        for (const [key, value] of entering) store.put(value, key);
        return new Promise((resolve, reject) => {
          store.transaction.oncomplete = () => resolve();
          store.transaction.onabort = () =>
            reject(store.transaction.error ?? new Error("The write was undone"));
        });
      }),
  };
}
