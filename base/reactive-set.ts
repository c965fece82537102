import { cell, type Listener, type Readable } from "./cell";
import { sameItems } from "./equality";
import type { Disposable, Dispose } from "./lifetime";

/** A set whose value never changes in place. Keeps the order of insertion; equal content tells nobody. */
export class ReactiveSet<T> implements Readable<ReadonlySet<T>>, Iterable<T>, Disposable {
  readonly #items$;

  constructor(items: Iterable<T> = []) {
    this.#items$ = cell<ReadonlySet<T>>(new Set(items), sameMembers);
  }

  get value(): ReadonlySet<T> {
    return this.#items$.value;
  }

  get size(): number {
    return this.value.size;
  }

  peek(): ReadonlySet<T> {
    return this.#items$.peek();
  }

  has(item: T): boolean {
    return this.value.has(item);
  }

  [Symbol.iterator](): SetIterator<T> {
    return this.value.values();
  }

  add(item: T): void {
    if (!this.peek().has(item)) this.replace([...this.peek(), item]);
  }

  delete(item: T): boolean {
    const next = new Set(this.peek());
    const had = next.delete(item);
    if (had) this.replace(next);
    return had;
  }

  clear(): void {
    this.replace([]);
  }

  replace(items: Iterable<T>): void {
    this.#items$.value = new Set(items);
  }

  subscribe(listener: Listener<ReadonlySet<T>>): Dispose {
    return this.#items$.subscribe(listener);
  }

  dispose(): void {
    this.#items$.dispose();
  }
}

function sameMembers<T>(a: ReadonlySet<T>, b: ReadonlySet<T>): boolean {
  return a.size === b.size && sameItems([...a], [...b]);
}
