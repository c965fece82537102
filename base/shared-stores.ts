import type { Disposable } from "./lifetime";

interface Shared<Store> {
  readonly store: Store;
  holders: number;
  isKept?: boolean;
}

/**
 * Keeps one store a key alive, such as a user's or a project's, while somebody holds it. The last one to let go disposes
 * it a moment later, so that a page which takes over from another goes on with the same store.
 */
export class SharedStores<Store extends Disposable> {
  readonly #shared = new Map<string, Shared<Store>>();

  /** The store of a key while it lives. */
  get(key: string): Store | undefined {
    return this.#shared.get(key)?.store;
  }

  acquire(key: string, create: () => Store): Store {
    let shared = this.#shared.get(key);
    if (!shared) this.#shared.set(key, (shared = { store: create(), holders: 0 }));
    shared.holders++;
    return shared.store;
  }

  /** A store that `isBusy` stays for whoever acquires it next, though nobody may hold it meanwhile. */
  release(key: string, isBusy = false): void {
    const shared = this.#shared.get(key);
    if (!shared) return;
    shared.holders--;
    shared.isKept = isBusy;
    setTimeout(() => {
      if (shared.holders > 0 || shared.isKept || this.#shared.get(key) !== shared) return;
      this.#shared.delete(key);
      shared.store.dispose();
    }, 0);
  }

  /** Disposes every store at once, whoever holds it, and answers their keys. */
  disposeAll(): string[] {
    const ended = [...this.#shared];
    this.#shared.clear();
    for (const [, { store }] of ended) store.dispose();
    return ended.map(([key]) => key);
  }
}
