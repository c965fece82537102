import {
  batch,
  computed,
  effect,
  type ReadonlySignal,
  type Signal,
  signal,
  untracked,
} from "@preact/signals-core";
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
  const value = source.peek();
  const stop = source.subscribe(listener);
  callListener(listener, value, undefined);
  return stop;
}

/** A value that can be set. Setting an equal value tells nobody. */
export function cell<T>(value: T, equal?: Equal<NoInfer<T>>): Writable<T> {
  return new Cell(value, equal);
}

/** A value computed from others: at its first read, and again only when what it read has changed. */
export function derive<T>(compute: () => T, equal?: Equal<NoInfer<T>>): Readable<T> {
  return new Derived(compute, equal);
}

/**
 * A writable view of other cells: read like a derived value, and `write` puts a new value back where it came from.
 */
export function deriveWritable<T>(
  compute: () => T,
  write: (next: T) => void,
  equal?: Equal<NoInfer<T>>,
): Writable<T> {
  return new WritableView(compute, write, equal);
}

abstract class Source<T> implements Readable<T> {
  protected abstract readonly signal: ReadonlySignal<T>;
  protected readonly equal: Equal<T>;

  constructor(equal: Equal<T> = Object.is) {
    this.equal = equal;
  }

  get value(): T {
    return this.signal.value;
  }

  peek(): T {
    return this.signal.peek();
  }

  subscribe(listener: Listener<T>): Dispose {
    const { signal, equal } = this;
    let last: T;
    let started = false;
    const stop = effect(() => {
      let next: T;
      try {
        next = signal.value;
      } catch (error) {
        // The first read fails its caller. Later ones would fail whoever set the cell behind a derived value.
        if (!started) throw error;
        console.error("[cell] a derived value failed", error);
        return;
      }
      const previous = last;
      // An equal value reaches us when a batch sets a cell forth and back.
      if (started && equal(previous, next)) return;
      last = next;
      if (started) untracked(() => callListener(listener, next, previous));
      started = true;
    });
    const untrack = trackLifetime("A subscription");
    if (!untrack) return stop;
    return () => {
      untrack();
      stop();
    };
  }
}

/** What writable values share; `write` puts a changed value where the next read finds it. */
abstract class WritableSource<T> extends Source<T> implements Writable<T> {
  #eager: Set<Listener<T>> | undefined;
  #sets = 0;
  #disposed = false;

  protected abstract write(next: T): void;

  override get value(): T {
    return this.signal.value;
  }

  override set value(next: T) {
    const previous = this.signal.peek();
    if (this.#disposed || this.equal(previous, next)) return;
    const eager = this.#eager;
    if (!eager?.size) {
      this.write(next);
      return;
    }
    const turn = ++this.#sets;
    batch(() => {
      this.write(next);
      for (const listener of [...eager]) {
        // A listener may end another one, or set the value again: then all have already heard of the newer one.
        if (turn === this.#sets && eager.has(listener)) callListener(listener, next, previous);
      }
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

/** The class behind `cell`. */
export class Cell<T> extends WritableSource<T> {
  protected override readonly signal: Signal<T>;

  constructor(value: T, equal?: Equal<T>) {
    super(equal);
    this.signal = signal(value);
  }

  protected write(next: T): void {
    this.signal.value = next;
  }
}

class Derived<T> extends Source<T> {
  readonly #compute: () => T;
  #signal: ReadonlySignal<T> | undefined;

  constructor(compute: () => T, equal?: Equal<T>) {
    super(equal);
    this.#compute = compute;
  }

  protected override get signal(): ReadonlySignal<T> {
    return (this.#signal ??= computed(keepEqual(this.#compute, this.equal)));
  }
}

class WritableView<T> extends WritableSource<T> {
  readonly #compute: () => T;
  readonly #write: (next: T) => void;
  #signal: ReadonlySignal<T> | undefined;

  constructor(compute: () => T, write: (next: T) => void, equal?: Equal<T>) {
    super(equal);
    this.#compute = compute;
    this.#write = write;
  }

  protected override get signal(): ReadonlySignal<T> {
    return (this.#signal ??= computed(keepEqual(this.#compute, this.equal)));
  }

  protected write(next: T): void {
    untracked(() => this.#write(next));
  }
}

/** Answers the former value while the new one equals it, so that readers who compare by identity see no change. */
function keepEqual<T>(compute: () => T, equal: Equal<T>): () => T {
  if (equal === Object.is) return compute;
  let last: { readonly value: T } | undefined;
  return () => {
    const value = compute();
    if (!last || !equal(last.value, value)) last = { value };
    return last.value;
  };
}

function callListener<T>(listener: Listener<T>, value: T, previous: T | undefined): void {
  try {
    listener(value, previous as T);
  } catch (error) {
    console.error("[cell] a listener failed", error);
  }
}
