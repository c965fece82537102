import { derive, type Readable } from "./cell";
import { sameItems } from "./equality";
import type { Disposable, Dispose } from "./lifetime";
import type { MapChanges } from "./map-changes";
import { ReactiveMap } from "./reactive-map";

/** A set that readers follow as a whole or one item at a time. Keeps the order of insertion; equal content tells nobody. */
export class ReactiveSet<T> implements Iterable<T>, Disposable {
  /** The whole set, as a value that never changes in place. Copied when it is read after a change. */
  readonly $: Readable<ReadonlySet<T>> = derive(
    () => new Set(this),
    (a, b) => sameItems([...a], [...b]),
  );

  readonly #items: ReactiveMap<T, true>;

  constructor(items: Iterable<T> = []) {
    this.#items = new ReactiveMap(entriesOf(items));
  }

  get size(): number {
    return this.#items.size;
  }

  has(item: T): boolean {
    return this.#items.has(item);
  }

  [Symbol.iterator](): MapIterator<T> {
    return this.#items.keys();
  }

  add(item: T): void {
    this.#items.set(item, true);
  }

  delete(item: T): boolean {
    return this.#items.delete(item);
  }

  clear(): void {
    this.#items.clear();
  }

  /** Makes these the only items, in this order. */
  replace(items: Iterable<T>): void {
    this.#items.replace(entriesOf(items));
  }

  /** Calls `listener` after the set has changed, once a batch, with all that came and went. */
  subscribe(listener: (changes: MapChanges<T>) => void): Dispose {
    return this.#items.subscribe(listener);
  }

  dispose(): void {
    this.#items.dispose();
  }
}

function entriesOf<T>(items: Iterable<T>): [T, true][] {
  return Array.from(items, (item) => [item, true]);
}
