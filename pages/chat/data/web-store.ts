import { cell, type Readable } from "#/base/cell";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import type { Language } from "#/contracts/chat-data/fields";
import type { User } from "#/contracts/users";
import { readDeveloperParameters } from "#/pages/client/developer-parameters";
import { ANONYMOUS_USER_ID } from "#/pages/client/user-profile";
import { callProcedure } from "./call-procedure";
import type { ChatBackend } from "./chat-backend";
import { ChatStore } from "./chat-store";
import type { CallProcedure } from "./data-operations";
import { createLoggedOutChatBackend } from "./logged-out-backend";
import { createChatBackend } from "./stream/chat-backend-gateway";
import { bindWebSkillPreload } from "./stream/web-skill-preload";

/** Where tools find the user's folder. */
const containerDirName = "zavik-storage";

/** Developers look at the stores of a running page under this global. */
const page = globalThis as { __webStore?: WebStore };

/** The root of all stores that belong to one user. */
export class WebStore implements Disposable {
  readonly user: User;
  readonly lang$: Readable<Language>;
  readonly callProcedure: CallProcedure = callProcedure;
  readonly backend: ChatBackend;
  readonly chatStore: ChatStore;

  readonly #further = new Map<unknown, Disposable>();
  readonly #bag = new DisposableBag();

  constructor(user: User, lang$: Readable<Language>) {
    this.user = user;
    this.lang$ = lang$;
    const { storagePath, proxy } = readDeveloperParameters();
    this.backend =
      user.uid === ANONYMOUS_USER_ID ? createLoggedOutChatBackend() : this.#connect(proxy?.socket);
    this.chatStore = this.#bag.add(
      new ChatStore({
        user,
        backend: this.backend,
        callProcedure,
        lang$,
        mountPoints$: cell([{ hostPath: storagePath, containerPath: storagePath, containerDirName }]),
      }),
    );
    page.__webStore = this;
    this.#bag.add(() => {
      // The next user's store may be there already.
      if (page.__webStore === this) delete page.__webStore;
    });
  }

  /**
   * A store of another part of the program that belongs to this user too. It is made when it is first used, and disposed
   * with the rest. The factory is its name: everybody who passes the same one shares one store.
   *
   * @public
   */
  use<Store extends Disposable>(create: (webStore: WebStore) => Store): Store {
    let store = this.#further.get(create) as Store | undefined;
    if (!store) this.#further.set(create, (store = this.#bag.add(create(this))));
    return store;
  }

  dispose(): void {
    this.#bag.dispose();
  }

  #connect(proxyBaseUrl: string | undefined): ChatBackend {
    const backend = this.#bag.add(createChatBackend(this.user.uid, callProcedure, { proxyBaseUrl }));
    this.#bag.add(bindWebSkillPreload(backend));
    return backend;
  }
}
