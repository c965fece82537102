import { cell, type Readable } from "#/base/cell";
import { LatestRequest } from "#/base/latest-request";
import type { Disposable } from "#/base/lifetime";
import { noop } from "#/base/noop";
import { needed, numberOf, type Read, recordReader, textOf } from "#/base/read-fields";
import { signinNonceKey } from "#/contracts/host/signin";
import { backendEndpoints } from "#/pages/client/endpoints";
import type { User } from "#/pages/client/records/user";
import { fetchJson } from "#/pages/client/request";
import { clearAuthRouteLoaderCache, fetchUserProfile } from "#/pages/client/user-profile";

/** Lets somebody sign in once as its user. It ends at a time in seconds. */
type AuthId = Read<typeof readAuthId>;
const readAuthId = recordReader({ authID: needed(textOf), expireAt: numberOf });

const refreshBeforeExpiryMs = 5000;
const openingMs = 3000;

export type LauncherState =
  | { readonly kind: "loading" }
  | { readonly kind: "ready" | "opening"; readonly user: User; readonly link: string }
  | { readonly kind: "failed" };

interface DesktopApp {
  readonly scheme: string;
  /** What it calls the sign-in. */
  readonly nonce: string | null;
}

interface LauncherActions {
  /** Opens a link of the desktop application. */
  readonly openLink: (link: string) => void;
  /** Leaves the page for the sign-in, which comes back to it. */
  readonly signIn: () => void;
}

/** Signs a desktop application in with what the browser knows of its user: over a link that carries a short-lived id. */
export class Launcher implements Disposable {
  readonly $: { readonly state$: Readable<LauncherState> };

  readonly #state$ = cell<LauncherState>({ kind: "loading" });
  readonly #app: DesktopApp;
  readonly #actions: LauncherActions;
  readonly #latest = new LatestRequest();
  #refreshTimer: ReturnType<typeof setTimeout> | undefined;
  #openingTimer: ReturnType<typeof setTimeout> | undefined;
  #openedLink: string | undefined;
  #cameTooLate = false;

  constructor(app: DesktopApp, actions: LauncherActions) {
    this.$ = { state$: this.#state$ };
    this.#app = app;
    this.#actions = actions;
  }

  /** Gets a new id, and opens the application with it, or only if it is this user's. */
  async load(onlyFor?: string): Promise<void> {
    this.#stopTimers();
    this.#state$.set({ kind: "loading" });
    try {
      await this.#latest.run(requestUserWithAuthId, (answer) => {
        if (answer) this.#take(answer.user, answer.authId, onlyFor);
        else this.#actions.signIn();
      });
    } catch (error) {
      console.error("[launcher] there is no id for the application", error);
      this.#state$.set({ kind: "failed" });
    }
  }

  open(): void {
    const state = this.#state$.peek();
    if (state.kind !== "ready") return;
    this.#state$.set({ ...state, kind: "opening" });
    this.#openedLink = state.link;
    this.#actions.openLink(state.link);
    // Nothing tells whether an application has taken the link.
    this.#openingTimer = setTimeout(() => this.#state$.set(state), openingMs);
  }

  dispose(): void {
    this.#latest.dispose();
    this.#stopTimers();
  }

  #take(user: User, { authID, expireAt }: AuthId, onlyFor = user.uid): void {
    const { scheme, nonce } = this.#app;
    const query = new URLSearchParams({ authID, ...(nonce && { [signinNonceKey]: nonce }) });
    const link = `${scheme}://signin?${query}`;
    this.#state$.set({ kind: "ready", user, link });
    // Who has signed in in another tab meanwhile may be somebody else in the application, and write there.
    if (link !== this.#openedLink && user.uid === onlyFor) this.open();

    if (expireAt === undefined) return;
    const delay = expireAt * 1000 - refreshBeforeExpiryMs - Date.now();
    // When a fresh id is too old again, this machine's clock is wrong, and so would be the next one.
    if (delay <= 0 && this.#cameTooLate) return;
    this.#cameTooLate = delay <= 0;
    this.#refreshTimer = setTimeout(() => void this.load(onlyFor), delay);
  }

  #stopTimers(): void {
    clearTimeout(this.#refreshTimer);
    clearTimeout(this.#openingTimer);
  }
}

/** Answers nothing when nobody is signed in. */
async function requestUserWithAuthId() {
  const profile = fetchUserProfile();
  const authId = fetchJson(`${backendEndpoints.apiURL}/v1/auth/auth_id`, readAuthId);
  authId.catch(noop); // a guest gets none, and has to sign in
  const user = await profile;
  // By the next time somebody else may have signed in in another tab.
  clearAuthRouteLoaderCache();
  return user && { user, authId: await authId };
}
