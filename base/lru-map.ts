/** A map that drops the entry unused for longest when it grows beyond its capacity. */
export class LruMap<K, V> extends Map<K, V> {
  readonly #capacity: number;

  constructor(capacity: number) {
    super();
    this.#capacity = capacity;
  }

  override get(key: K): V | undefined {
    const value = super.get(key);
    if (super.delete(key)) super.set(key, value as V);
    return value;
  }

  override set(key: K, value: V): this {
    super.delete(key);
    super.set(key, value);
    if (this.size > this.#capacity) super.delete(super.keys().next().value as K);
    return this;
  }
}
