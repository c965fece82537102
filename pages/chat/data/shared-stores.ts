import type { Disposable } from "#/base/lifetime";
import type { WebStore } from "./web-store";

interface Shared<Store> {
  readonly store: Store;
  holders: number;
}

/**
 * Keeps one store a user alive while somebody holds it. The last one to let go disposes it a moment later, so that a page
 * which takes over from another goes on with the same store.
 */
export class SharedStores<Store extends Disposable> {
  readonly #shared = new Map<string, Shared<Store>>();

  /** The user's store while it lives. */
  get(userId: string): Store | undefined {
    return this.#shared.get(userId)?.store;
  }

  acquire(userId: string, create: () => Store): Store {
    let shared = this.#shared.get(userId);
    if (!shared) this.#shared.set(userId, (shared = { store: create(), holders: 0 }));
    shared.holders++;
    return shared.store;
  }

  release(userId: string): void {
    const shared = this.#shared.get(userId);
    if (!shared) return;
    shared.holders--;
    setTimeout(() => {
      if (shared.holders > 0 || this.#shared.get(userId) !== shared) return;
      this.#shared.delete(userId);
      shared.store.dispose();
    }, 0);
  }
}

export const webStores = new SharedStores<WebStore>();
