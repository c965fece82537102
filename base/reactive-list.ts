import { cell, type Listener, type Readable } from "./cell";
import { sameItems } from "./equality";
import { HeldValues } from "./held-values";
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
  readonly #held: HeldValues<T> | undefined;
  #disposed = false;

  constructor(items: Iterable<T> = [], { onRemoved }: ListOptions<T> = {}) {
    this.#items$ = cell<readonly T[]>([...items], sameItems);
    this.#held = onRemoved && new HeldValues(this.peek(), onRemoved);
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
    const previous = this.peek();
    const next = [...items];
    if (this.#disposed || sameItems(previous, next)) return;
    if (this.#held) {
      for (const item of next) this.#held.add(item);
      for (const item of previous) this.#held.remove(item);
    }
    this.#items$.value = next;
    this.#held?.tellLeft();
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
    this.#held?.dispose(this.peek());
  }
}
