import { isRecent } from "./is-recent";
import { LruMap } from "./lru-map";

interface CacheOptions<Key, Value> {
  /** For how long an answer serves later calls; by default until it is forgotten. */
  readonly freshMs?: (key: Key, value: Value) => number;
  /** How many answers to keep; the one unused for longest goes first. */
  readonly capacity?: number;
  readonly now?: () => number;
}

interface Entry<Value> {
  readonly answer: Promise<Value>;
  /** Present once the answer has arrived. */
  readonly known?: { readonly value: Value; readonly since: number };
}

/**
 * Loads a value for a key and answers later calls from memory. Calls that overlap share one run, and a failure is not
 * kept. When a value has gone stale, the loader gets it, so that it can revalidate it or fall back to it.
 */
export class CachedLoader<Key, Value> {
  readonly #load: (key: Key, stale?: Value) => Promise<Value>;
  readonly #freshMs: (key: Key, value: Value) => number;
  readonly #now: () => number;
  readonly #entries: LruMap<Key, Entry<Value>>;

  constructor(load: (key: Key, stale?: Value) => Promise<Value>, options: CacheOptions<Key, Value> = {}) {
    this.#load = load;
    this.#freshMs = options.freshMs ?? (() => Infinity);
    this.#now = options.now ?? Date.now;
    this.#entries = new LruMap(options.capacity ?? Infinity);
  }

  get(key: Key): Promise<Value> {
    const former = this.#entries.get(key);
    if (former && this.#isFresh(key, former)) return former.answer;
    const answer = this.#load(key, former?.known?.value);
    const pending: Entry<Value> = { answer };
    this.#entries.set(key, pending);
    // What was set or forgotten meanwhile stays so.
    const isCurrent = () => this.#entries.get(key) === pending;
    answer.then(
      (value) => {
        if (isCurrent()) this.set(key, value);
      },
      () => {
        if (!isCurrent()) return;
        if (former) this.#entries.set(key, former);
        else this.#entries.delete(key);
      },
    );
    return answer;
  }

  /** The value at hand, be it stale. */
  peek(key: Key): Value | undefined {
    return this.#entries.get(key)?.known?.value;
  }

  set(key: Key, value: Value): void {
    const known = { value, since: this.#now() };
    this.#entries.set(key, { answer: Promise.resolve(value), known });
  }

  forget(key: Key): void {
    this.#entries.delete(key);
  }

  clear(): void {
    this.#entries.clear();
  }

  /** What is on its way is, too. */
  #isFresh(key: Key, { known }: Entry<Value>): boolean {
    return !known || isRecent(known.since, this.#freshMs(key, known.value), this.#now());
  }
}
