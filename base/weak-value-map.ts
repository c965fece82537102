import type { Disposable } from "./lifetime";

/** Stands for an object in the place of a key, so that no map keeps the object alive. */
const tokens = new WeakMap<object, symbol>();

/** A map that keeps neither its values nor its object keys alive: when one is collected, the entry goes. */
export class WeakValueMap<K, V extends object> implements Disposable {
  readonly #entries = new Map<unknown, WeakRef<V>>();
  readonly #collected = new FinalizationRegistry<readonly [token: unknown, value?: WeakRef<V>]>(
    ([token, value]) => {
      // A value that was replaced before it was collected has no entry any more.
      if (!value || this.#entries.get(token) === value) this.#entries.delete(token);
    },
  );

  constructor(entries: Iterable<readonly [K, V]> = []) {
    for (const [key, value] of entries) this.set(key, value);
  }

  /** Entries that are not yet removed, which may be a little later than their collection. */
  get size(): number {
    return this.#entries.size;
  }

  get(key: K): V | undefined {
    return this.#entries.get(tokenOf(key))?.deref();
  }

  has(key: K): boolean {
    return this.get(key) !== undefined;
  }

  set(key: K, value: V): this {
    const token = tokenOf(key);
    const held = new WeakRef(value);
    if (token !== key && !this.#entries.has(token)) this.#collected.register(key as object, [token]);
    this.#entries.set(token, held);
    this.#collected.register(value, [token, held]);
    return this;
  }

  delete(key: K): boolean {
    return this.#entries.delete(tokenOf(key));
  }

  /** The live value under a key, or a new one, stored before it is answered. */
  ensure(key: K, make: () => V): V {
    let value = this.get(key);
    if (!value) this.set(key, (value = make()));
    return value;
  }

  /** The live values. */
  *values(): Generator<V> {
    for (const held of this.#entries.values()) {
      const value = held.deref();
      if (value) yield value;
    }
  }

  clear(visit?: (value: V) => void): void {
    const values = visit ? [...this.values()] : [];
    this.#entries.clear();
    for (const value of values) visit!(value);
  }

  dispose(): void {
    this.clear();
  }
}

function tokenOf(key: unknown): unknown {
  if ((typeof key !== "object" && typeof key !== "function") || key === null) return key;
  let token = tokens.get(key);
  if (!token) tokens.set(key, (token = Symbol("key")));
  return token;
}
