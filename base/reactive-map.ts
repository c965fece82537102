import { signal, type Signal } from "@preact/signals-core";
import { batch, cell, type Equal, type Readable, untracked, type Writable } from "./cell";
import type { Disposable, Dispose } from "./lifetime";

interface MapOptions<K, V> {
  readonly equal?: Equal<V>;
  /** Called with each value that leaves the map or is replaced, and with all of them when the map is disposed. */
  readonly onRemoved?: (value: V, key: K) => void;
}

/**
 * A map that readers follow as a whole or one key at a time: whoever reads one key hears of that key only. One notice a
 * batch, and none when nothing changed. Keeps the order of insertion.
 */
export class ReactiveMap<K, V> implements Iterable<[K, V]>, Disposable {
  readonly #map = new Map<K, V>();
  readonly #version$: Writable<number> = cell(0);
  /** Lives as long as somebody follows the key. */
  readonly #followed = new Map<K, WeakRef<Signal<V | undefined>>>();
  readonly #forgotten = new FinalizationRegistry<K>((key) => {
    if (!this.#followed.get(key)?.deref()) this.#followed.delete(key);
  });
  readonly #equal: Equal<V>;
  readonly #onRemoved: ((value: V, key: K) => void) | undefined;
  #disposed = false;

  constructor(entries: Iterable<readonly [K, V]> = [], options: MapOptions<K, V> = {}) {
    for (const [key, value] of entries) this.#map.set(key, value);
    this.#equal = options.equal ?? Object.is;
    this.#onRemoved = options.onRemoved;
  }

  /** Grows with every change; a view that shows the whole map follows it. */
  get version$(): Readable<number> {
    return this.#version$;
  }

  get size(): number {
    return this.#tracked().size;
  }

  get(key: K): V | undefined {
    let followed = this.#followed.get(key)?.deref();
    if (!followed) {
      followed = signal(this.#map.get(key));
      this.#followed.set(key, new WeakRef(followed));
      this.#forgotten.register(followed, key);
    }
    return followed.value;
  }

  has(key: K): boolean {
    return this.get(key) !== undefined || this.#tracked().has(key);
  }

  /** The value under a key, untracked. */
  peek(key: K): V | undefined {
    return this.#map.get(key);
  }

  keys(): MapIterator<K> {
    return this.#tracked().keys();
  }

  values(): MapIterator<V> {
    return this.#tracked().values();
  }

  [Symbol.iterator](): MapIterator<[K, V]> {
    return this.#tracked().entries();
  }

  set(key: K, value: V): void {
    if (this.#disposed) return;
    const had = this.#map.has(key);
    const previous = this.#map.get(key) as V;
    if (had && this.#equal(previous, value)) return;
    this.#map.set(key, value);
    this.#changed(key, value);
    if (had) this.#removed(previous, key);
  }

  delete(key: K): boolean {
    if (this.#disposed || !this.#map.has(key)) return false;
    const previous = this.#map.get(key) as V;
    this.#map.delete(key);
    this.#changed(key, undefined);
    this.#removed(previous, key);
    return true;
  }

  clear(): void {
    this.replace([]);
  }

  /** Makes these the only entries, in this order. What stays equal is kept as it is; what leaves is removed. */
  replace(entries: Iterable<readonly [K, V]>): void {
    if (this.#disposed) return;
    batch(() => {
      const next = new Map(entries);
      for (const key of [...this.#map.keys()]) if (!next.has(key)) this.delete(key);
      for (const [key, value] of next) this.set(key, value);
      this.#reorder([...next.keys()]);
    });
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
    this.#version$.dispose();
    for (const [key, value] of this.#map) this.#removed(value, key);
  }

  #tracked(): Map<K, V> {
    void this.#version$.value;
    return this.#map;
  }

  #changed(key: K, value: V | undefined): void {
    batch(() => {
      const followed = this.#followed.get(key)?.deref();
      if (followed) followed.value = value;
      this.#version$.value = this.#version$.peek() + 1;
    });
  }

  #removed(value: V, key: K): void {
    if (this.#onRemoved) untracked(() => this.#onRemoved!(value, key));
  }

  #reorder(keys: readonly K[]): void {
    let place = 0;
    let ordered = true;
    for (const key of this.#map.keys()) ordered &&= Object.is(key, keys[place++]);
    if (ordered) return;
    const entries = keys.map((key) => [key, this.#map.get(key) as V] as const);
    this.#map.clear();
    for (const [key, value] of entries) this.#map.set(key, value);
    this.#version$.value = this.#version$.peek() + 1;
  }
}
