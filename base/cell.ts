import { batch, computed, effect, type ReadonlySignal, signal, untracked } from "@preact/signals-core";
import { trackLifetime } from "./leaks";
import type { Dispose } from "./lifetime";

export { batch, untracked };

export type Equal<T> = (a: T, b: T) => boolean;
export type Listener<T> = (value: T, previous: T) => void;

/** The read side of an observable value. */
export interface Readable<T> {
  /** The newest value. Read inside `derive`, it is tracked. */
  readonly value: T;
  /** The newest value, untracked. */
  peek(): T;
  /** Calls `listener` after each change: once a batch, with the newest value. */
  subscribe(listener: Listener<T>): Dispose;
}

export interface Writable<T> extends Readable<T> {
  value: T;
  set(value: T): void;
  /** Calls `listener` at every set that changes the value, before the set returns, in the middle of a batch too. */
  subscribeEagerly(listener: Listener<T>): Dispose;
  /** Ends it: later writes are ignored. */
  dispose(): void;
}

/** Calls `listener` with the current value at once, and then after each change. */
export function observe<T>(source: Readable<T>, listener: (value: T) => void): Dispose {
  const stop = source.subscribe(listener);
  callListener(listener, source.peek(), undefined);
  return stop;
}

/** A value that can be set. Setting an equal value tells nobody. */
export function cell<T>(value: T, equal?: Equal<NoInfer<T>>): Writable<T> {
  return new Cell(value, equal);
}

/** A value computed from others: at its first read, and again only when what it read has changed. */
export function derive<T>(compute: () => T, equal: Equal<NoInfer<T>> = Object.is): Readable<T> {
  return new Derived(compute, equal);
}

abstract class Source<T> implements Readable<T> {
  protected abstract readonly signal: ReadonlySignal<T>;

  get value(): T {
    return this.signal.value;
  }

  peek(): T {
    return this.signal.peek();
  }

  subscribe(listener: Listener<T>): Dispose {
    const { signal } = this;
    const untrack = trackLifetime("A subscription");
    let last: T;
    let heard = false;
    const stop = effect(() => {
      const next = signal.value;
      const previous = last;
      last = next;
      // The first run only starts the tracking. An equal value reaches us when a batch sets a cell forth and back.
      if (heard && !Object.is(next, previous)) untracked(() => callListener(listener, next, previous));
      heard = true;
    });
    if (!untrack) return stop;
    return () => {
      untrack();
      stop();
    };
  }
}

/** The class behind `cell`, for writable values that do more than hold. */
export class Cell<T> extends Source<T> implements Writable<T> {
  protected readonly signal;
  readonly #equal: Equal<T>;
  #eager: Set<Listener<T>> | undefined;
  #disposed = false;

  constructor(value: T, equal: Equal<T> = Object.is) {
    super();
    this.signal = signal(value);
    this.#equal = equal;
  }

  override get value(): T {
    return this.signal.value;
  }

  override set value(next: T) {
    const previous = this.signal.peek();
    if (this.#disposed || this.#equal(previous, next)) return;
    if (!this.#eager?.size) {
      this.signal.value = next;
      return;
    }
    const eager = [...this.#eager];
    batch(() => {
      this.signal.value = next;
      for (const listener of eager) callListener(listener, next, previous);
    });
  }

  set(next: T): void {
    this.value = next;
  }

  subscribeEagerly(listener: Listener<T>): Dispose {
    const untrack = trackLifetime("An eager subscription");
    // Wrapped, so that one function can listen twice and each subscription ends alone.
    const own: Listener<T> = (value, previous) => listener(value, previous);
    (this.#eager ??= new Set()).add(own);
    return () => {
      untrack?.();
      this.#eager?.delete(own);
    };
  }

  dispose(): void {
    this.#disposed = true;
  }
}

class Derived<T> extends Source<T> {
  protected readonly signal;

  constructor(compute: () => T, equal: Equal<T>) {
    super();
    if (equal === Object.is) {
      this.signal = computed(compute);
      return;
    }
    let last: { readonly value: T } | undefined;
    this.signal = computed(() => {
      const value = compute();
      // The former value stays, so that readers who compare by identity see no change.
      if (!last || !equal(last.value, value)) last = { value };
      return last.value;
    });
  }
}

function callListener<T>(listener: Listener<T>, value: T, previous: T | undefined): void {
  try {
    listener(value, previous as T);
  } catch (error) {
    console.error("[cell] a listener failed", error);
  }
}
