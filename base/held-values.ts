import { attempt } from "./attempt";
import { untracked } from "./cell";

/** Knows which values a collection holds, however often, and tells the collection's owner which have left it. */
export class HeldValues<T> {
  readonly #onRemoved: (value: T) => void;
  readonly #counts = new Map<T, number>();
  readonly #left = new Set<T>();

  constructor(values: Iterable<T>, onRemoved: (value: T) => void) {
    this.#onRemoved = onRemoved;
    for (const value of values) this.add(value);
  }

  add(value: T): void {
    this.#counts.set(value, (this.#counts.get(value) ?? 0) + 1);
    this.#left.delete(value);
  }

  remove(value: T): void {
    const count = this.#counts.get(value)! - 1;
    if (count > 0) this.#counts.set(value, count);
    else {
      this.#counts.delete(value);
      this.#left.add(value);
    }
  }

  /** Tells of each value that has left since the last time and hasn't come back, once. */
  tellLeft(): void {
    for (const value of this.#left) {
      this.#left.delete(value);
      attempt("[HeldValues] a release failed", () => untracked(() => this.#onRemoved(value)));
    }
  }

  /** Tells of all that are left, in the collection's order. */
  dispose(values: Iterable<T>): void {
    for (const value of values) this.remove(value);
    this.tellLeft();
  }
}
