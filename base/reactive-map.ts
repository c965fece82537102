import { type Signal, signal } from "@preact/signals-core";
import { batch, cell, derive, type Equal, type Readable } from "./cell";
import { sameItems } from "./equality";
import type { Disposable, Dispose } from "./lifetime";
import { tellRemoved } from "./tell-removed";

interface MapOptions<V> {
  readonly equal?: Equal<V>;
  /** Called with each value that leaves the map, and with all of them when the map is disposed. */
  readonly onRemoved?: (value: V) => void;
}

/** The read side of a reactive map. */
export type ReadableMap<K, V> = Omit<
  ReactiveMap<K, V>,
  "set" | "delete" | "clear" | "replace" | "change" | "dispose"
>;

/** What the followers of a key see when it leaves. */
const gone = Symbol("gone");

/**
 * A map that readers follow as a whole or one key at a time: whoever reads the value of a key hears of that key only.
 * One notice a batch, and none when nothing changed. Keeps the order of insertion.
 */
export class ReactiveMap<K, V> implements Iterable<[K, V]>, Disposable {
  /** The whole map, as a value that never changes in place. */
  readonly $: Readable<ReadonlyMap<K, V>> = derive(() => new Map(this), sameEntries);

  readonly #map: Map<K, V>;
  /** The values that were read by their key. */
  readonly #followed = new Map<K, Signal<V | typeof gone>>();
  /** Grows with every change. */
  readonly #version$ = cell(0);
  /** Grows when keys come, go or change places. */
  readonly #keysVersion$ = cell(0);
  readonly #equal: Equal<V>;
  readonly #onRemoved: ((value: V) => void) | undefined;
  #disposed = false;

  constructor(entries: Iterable<readonly [K, V]> = [], options: MapOptions<V> = {}) {
    this.#map = new Map(entries);
    this.#equal = options.equal ?? Object.is;
    this.#onRemoved = options.onRemoved;
  }

  get size(): number {
    void this.#keysVersion$.value;
    return this.#map.size;
  }

  get(key: K): V | undefined {
    if (!this.#map.has(key)) {
      void this.#keysVersion$.value;
      return undefined;
    }
    let followed = this.#followed.get(key);
    if (!followed) this.#followed.set(key, (followed = signal(this.#map.get(key) as V)));
    return followed.value as V;
  }

  has(key: K): boolean {
    void this.get(key);
    return this.#map.has(key);
  }

  /** The value under a key, untracked. */
  peek(key: K): V | undefined {
    return this.#map.get(key);
  }

  keys(): MapIterator<K> {
    void this.#keysVersion$.value;
    return this.#map.keys();
  }

  values(): MapIterator<V> {
    void this.#version$.value;
    return this.#map.values();
  }

  [Symbol.iterator](): MapIterator<[K, V]> {
    void this.#version$.value;
    return this.#map.entries();
  }

  set(key: K, value: V): void {
    this.change([[key, value]]);
  }

  delete(key: K): boolean {
    const had = this.#map.has(key);
    this.change([], [key]);
    return had && !this.#map.has(key);
  }

  clear(): void {
    this.replace([]);
  }

  /** Makes these the only entries, in this order. What stays equal is kept as it is. */
  replace(entries: Iterable<readonly [K, V]>): void {
    const next = new Map(entries);
    const leaving = [...this.#map.keys()].filter((key) => !next.has(key));
    this.change(next, leaving, [...next.keys()]);
  }

  /** Removes and sets several entries with one notice, and puts the keys in order when one is given. */
  change(entering: Iterable<readonly [K, V]>, leaving: Iterable<K> = [], order?: readonly K[]): void {
    if (this.#disposed) return;
    const removed: V[] = [];
    batch(() => {
      let changed = false;
      let keysChanged = false;
      for (const key of leaving) {
        if (!this.#map.has(key)) continue;
        removed.push(this.#map.get(key) as V);
        this.#map.delete(key);
        this.#tell(key, gone);
        this.#followed.delete(key);
        keysChanged = true;
      }
      for (const [key, value] of entering) {
        const had = this.#map.has(key);
        const previous = this.#map.get(key) as V;
        if (had && this.#equal(previous, value)) continue;
        if (had) removed.push(previous);
        else keysChanged = true;
        this.#map.set(key, value);
        this.#tell(key, value);
        changed = true;
      }
      if (order && this.#reorder(order)) keysChanged = true;
      if (keysChanged) this.#keysVersion$.value = this.#keysVersion$.peek() + 1;
      if (changed || keysChanged) this.#version$.value = this.#version$.peek() + 1;
    });
    if (removed.length > 0) tellRemoved(this.#onRemoved, removed, this.#map.values());
  }

  /** Calls `listener` after the map has changed, once a batch. */
  subscribe(listener: () => void): Dispose {
    return this.#version$.subscribe(listener);
  }

  /** Calls `listener` at each change, before the call that made it returns. */
  subscribeEagerly(listener: () => void): Dispose {
    return this.#version$.subscribeEagerly(listener);
  }

  dispose(): void {
    if (this.#disposed) return;
    this.#disposed = true;
    tellRemoved(this.#onRemoved, this.#map.values());
  }

  #tell(key: K, value: V | typeof gone): void {
    const followed = this.#followed.get(key);
    if (followed) followed.value = value;
  }

  #reorder(keys: readonly K[]): boolean {
    const present = this.#map.keys();
    if (keys.every((key) => Object.is(key, present.next().value))) return false;
    const entries = keys.map((key) => [key, this.#map.get(key) as V] as const);
    this.#map.clear();
    for (const [key, value] of entries) this.#map.set(key, value);
    return true;
  }
}

function sameEntries<K, V>(a: ReadonlyMap<K, V>, b: ReadonlyMap<K, V>): boolean {
  return sameItems([...a.keys()], [...b.keys()]) && sameItems([...a.values()], [...b.values()]);
}
