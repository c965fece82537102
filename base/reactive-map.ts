import { type Signal, signal } from "@preact/signals-core";
import { batch, cell, derive, type Equal, type Readable } from "./cell";
import { sameItems } from "./equality";
import { HeldValues } from "./held-values";
import type { Disposable, Dispose } from "./lifetime";
import { absent, ChangeNotes, type MapChanges } from "./map-changes";
import { WeakValueMap } from "./weak-value-map";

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

type Followed<V> = Signal<V | typeof absent>;

/**
 * A map that readers follow as a whole or one key at a time: whoever reads the value of a key hears of that key only, be
 * it there or not. Keeps the order of insertion. A change costs what was changed, however much the map holds.
 */
export class ReactiveMap<K, V> implements Iterable<[K, V]>, Disposable {
  /** The whole map, as a value that never changes in place. Copied when it is read after a change. */
  readonly $: Readable<ReadonlyMap<K, V>> = derive(() => new Map(this), sameEntries);

  readonly #map: Map<K, V>;
  /** The values that were read by their key. */
  readonly #followed = new Map<K, Followed<V>>();
  /** What was asked for before it was there. Whoever asked keeps it alive, so that asking in vain leaves nothing. */
  readonly #awaited = new WeakValueMap<K, Followed<V>>();
  /** Grows with every change. */
  readonly #version$ = cell(0);
  /** Grows when keys come, go or change places. */
  readonly #keysVersion$ = cell(0);
  /** One for each listener to changes. */
  readonly #notes = new Set<ChangeNotes<K, V>>();
  readonly #equal: Equal<V>;
  readonly #held: HeldValues<V> | undefined;
  #disposed = false;

  constructor(entries: Iterable<readonly [K, V]> = [], { equal = Object.is, onRemoved }: MapOptions<V> = {}) {
    this.#map = new Map(entries);
    this.#equal = equal;
    this.#held = onRemoved && new HeldValues(this.#map.values(), onRemoved);
  }

  get size(): number {
    void this.#keysVersion$.value;
    return this.#map.size;
  }

  get(key: K): V | undefined {
    const value = this.#follow(key).value;
    return value === absent ? undefined : value;
  }

  has(key: K): boolean {
    return this.#follow(key).value !== absent;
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
    batch(() => {
      let changed = false;
      let keysChanged = false;
      for (const key of leaving) {
        if (!this.#map.has(key)) continue;
        this.#write(key, absent);
        keysChanged = true;
      }
      for (const [key, value] of entering) {
        const had = this.#map.has(key);
        if (had && this.#equal(this.#map.get(key) as V, value)) continue;
        this.#write(key, value);
        if (!had) keysChanged = true;
        changed = true;
      }
      if (order && this.#reorder(order)) keysChanged = true;
      if (keysChanged) this.#keysVersion$.value = this.#keysVersion$.peek() + 1;
      if (changed || keysChanged) this.#version$.value = this.#version$.peek() + 1;
    });
    this.#held?.tellLeft();
  }

  /** Calls `listener` after the map has changed, once a batch, with all that did. */
  subscribe(listener: (changes: MapChanges<K>) => void): Dispose {
    return this.#tellChanges(listener, (tell) => this.#version$.subscribe(tell));
  }

  /** Calls `listener` at each change, before the call that made it returns. */
  subscribeEagerly(listener: (changes: MapChanges<K>) => void): Dispose {
    return this.#tellChanges(listener, (tell) => this.#version$.subscribeEagerly(tell));
  }

  dispose(): void {
    if (this.#disposed) return;
    this.#disposed = true;
    this.#held?.dispose(this.#map.values());
  }

  #tellChanges(listener: (changes: MapChanges<K>) => void, follow: (tell: () => void) => Dispose): Dispose {
    const notes = new ChangeNotes<K, V>();
    this.#notes.add(notes);
    const stop = follow(() => {
      const changes = notes.take(this.#map);
      if (changes) listener(changes);
    });
    return () => {
      stop();
      this.#notes.delete(notes);
    };
  }

  #follow(key: K): Followed<V> {
    if (!this.#map.has(key)) return this.#awaited.ensure(key, () => signal<V | typeof absent>(absent));
    let followed = this.#followed.get(key);
    if (!followed) this.#followed.set(key, (followed = signal(this.#map.get(key) as V)));
    return followed;
  }

  #write(key: K, value: V | typeof absent): void {
    const had = this.#map.has(key);
    const former = had ? (this.#map.get(key) as V) : absent;
    const followed = had ? this.#followed.get(key) : this.#awaited.get(key);
    for (const notes of this.#notes) notes.note(key, former, value === absent);
    if (value === absent) {
      this.#map.delete(key);
      this.#followed.delete(key);
    } else {
      this.#map.set(key, value);
      this.#held?.add(value);
      if (!had && followed) this.#followed.set(key, followed);
    }
    if (former !== absent) this.#held?.remove(former);
    if (followed) followed.value = value;
  }

  #reorder(keys: readonly K[]): boolean {
    const present = this.#map.keys();
    if (keys.every((key) => Object.is(key, present.next().value))) return false;
    const entries = keys.map((key) => [key, this.#map.get(key) as V] as const);
    this.#map.clear();
    for (const [key, value] of entries) this.#map.set(key, value);
    for (const notes of this.#notes) notes.noteMove();
    return true;
  }
}

function sameEntries<K, V>(a: ReadonlyMap<K, V>, b: ReadonlyMap<K, V>): boolean {
  return sameItems([...a.keys()], [...b.keys()]) && sameItems([...a.values()], [...b.values()]);
}
