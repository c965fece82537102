import type { Readable } from "#/base/cell";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import type { Language } from "#/contracts/chat-data/fields";
import type { User } from "#/pages/client/records/user";

type StoresByName = Record<string, Disposable>;

/** Developers look at the stores of a running page under this global. */
const page = globalThis as { __webStore?: StoresByName };

/** The root of all stores that belong to one user. Each room of the pages adds its own with `storePerUser`. */
export class WebStore implements Disposable {
  readonly user: User;
  readonly lang$: Readable<Language>;

  readonly #stores: StoresByName = {};
  readonly #bag = new DisposableBag();

  constructor(user: User, lang$: Readable<Language>) {
    this.user = user;
    this.lang$ = lang$;
    page.__webStore = this.#stores;
    this.#bag.add(() => {
      // The next user's store may be there already.
      if (page.__webStore === this.#stores) delete page.__webStore;
    });
  }

  store<Store extends Disposable>(name: string, create: (webStore: WebStore) => Store): Store {
    return (this.#stores[name] ??= this.#bag.add(create(this))) as Store;
  }

  dispose(): void {
    this.#bag.dispose();
  }
}

/**
 * A store that each user has once. It is made when it is first asked for, and disposed with the user's others.
 * Developers find it under its name.
 */
export function storePerUser<Store extends Disposable>(
  name: string,
  create: (webStore: WebStore) => Store,
): (webStore: WebStore) => Store {
  return (webStore) => webStore.store(name, create);
}
