/** What has become of a map since its listener was told last. All are empty when keys only changed places. */
export interface MapChanges<K> {
  readonly came: readonly K[];
  readonly changed: readonly K[];
  readonly went: readonly K[];
}

/** Stands for the value of a key that isn't there. */
export const absent = Symbol("absent");

/** Gathers the changes of a map for one listener. What came and went again in between, or is as before, isn't told. */
export class ChangeNotes<K, V> {
  /** What the touched keys held when the listener was told last. */
  readonly #former = new Map<K, V | typeof absent>();
  #moved = false;

  /** Takes down what a key held before it was set or deleted. */
  note(key: K, former: V | typeof absent, isDeleted: boolean): void {
    if (!this.#former.has(key)) this.#former.set(key, former);
    // Should it come back, it comes last.
    if (isDeleted && this.#former.get(key) !== absent) this.#moved = true;
  }

  /** Takes down that keys may have changed places. */
  noteMove(): void {
    this.#moved = true;
  }

  /** Answers what differs from the last time, if anything does, and begins anew. */
  take(map: ReadonlyMap<K, V>): MapChanges<K> | undefined {
    const changes = { came: [] as K[], changed: [] as K[], went: [] as K[] };
    for (const [key, former] of this.#former) {
      if (former === absent) {
        if (map.has(key)) changes.came.push(key);
      } else if (!map.has(key)) changes.went.push(key);
      else if (!Object.is(former, map.get(key))) changes.changed.push(key);
    }
    const isTold = this.#moved || Object.values(changes).some((keys) => keys.length > 0);
    this.#former.clear();
    this.#moved = false;
    return isTold ? changes : undefined;
  }
}
