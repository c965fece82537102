import { cell, type Listener, type Readable, untracked } from "./cell";
import type { Disposable, Dispose } from "./lifetime";

interface ListOptions<T> {
  /** Called with each item that leaves the list, and with all of them when the list is disposed. */
  readonly onRemoved?: (item: T) => void;
}

/**
 * A list whose value is an array that never changes in place, so that a reader may keep it and compare by identity. A
 * write that leaves the same items in the same order tells nobody.
 */
export class ReactiveList<T> implements Readable<readonly T[]>, Iterable<T>, Disposable {
  readonly #items$;
  readonly #onRemoved: ((item: T) => void) | undefined;
  #disposed = false;

  constructor(items: Iterable<T> = [], options: ListOptions<T> = {}) {
    this.#items$ = cell<readonly T[]>([...items], sameItems);
    this.#onRemoved = options.onRemoved;
  }

  get value(): readonly T[] {
    return this.#items$.value;
  }

  get length(): number {
    return this.value.length;
  }

  peek(): readonly T[] {
    return this.#items$.peek();
  }

  at(index: number): T | undefined {
    return this.value.at(index);
  }

  [Symbol.iterator](): ArrayIterator<T> {
    return this.value[Symbol.iterator]();
  }

  push(...items: T[]): void {
    this.replace([...this.peek(), ...items]);
  }

  /** Removes `count` items at `index` and puts others in their place, as an array's `splice`. */
  splice(index: number, count: number, ...items: T[]): void {
    this.replace(this.peek().toSpliced(index, count, ...items));
  }

  remove(item: T): boolean {
    const index = this.peek().indexOf(item);
    if (index >= 0) this.splice(index, 1);
    return index >= 0;
  }

  replace(items: Iterable<T>): void {
    if (this.#disposed) return;
    const previous = this.peek();
    this.#items$.value = [...items];
    const next = this.peek();
    if (!this.#onRemoved || next === previous) return;
    const staying = new Set(next);
    for (const item of previous) if (!staying.has(item)) untracked(() => this.#onRemoved!(item));
  }

  subscribe(listener: Listener<readonly T[]>): Dispose {
    return this.#items$.subscribe(listener);
  }

  subscribeEagerly(listener: Listener<readonly T[]>): Dispose {
    return this.#items$.subscribeEagerly(listener);
  }

  dispose(): void {
    if (this.#disposed) return;
    this.#disposed = true;
    this.#items$.dispose();
    if (this.#onRemoved) for (const item of this.peek()) untracked(() => this.#onRemoved!(item));
  }
}

/** Equality of lists: the same items in the same order. */
export function sameItems<T>(a: readonly T[], b: readonly T[]): boolean {
  return a.length === b.length && a.every((item, index) => Object.is(item, b[index]));
}
