import { cell, type Readable } from "#/base/cell";
import { every } from "#/base/every";
import { LatestRequest } from "#/base/latest-request";
import type { Disposable } from "#/base/lifetime";
import { noop } from "#/base/noop";
import { storePerUser } from "#/pages/session/web-store";
import {
  type CachedSessionToken,
  cachedSessionToken,
  createFastLoginSessionToken,
  sessionTokenTtl,
} from "./image-guide-token";

type SessionTokenState =
  /** Nobody has asked for one, or it has expired. */
  | { readonly kind: "none" }
  | { readonly kind: "loading" }
  | { readonly kind: "ready"; readonly sessionToken: string }
  | { readonly kind: "failed"; readonly error: unknown };

interface SessionTokenStoreOptions {
  readonly create?: typeof createFastLoginSessionToken;
  readonly cache: ReturnType<typeof cachedSessionToken>;
}

/** A timer for the whole time would stand still while the machine sleeps, and show an expired token after that. */
const lookEveryMs = 10_000;

/** The token with which an agent elsewhere signs in as the user. It goes when it expires, and with the user. */
export class SessionTokenStore implements Disposable {
  readonly $: { readonly state$: Readable<SessionTokenState> };

  readonly #state$ = cell<SessionTokenState>({ kind: "none" });
  readonly #create: typeof createFastLoginSessionToken;
  readonly #cache: ReturnType<typeof cachedSessionToken>;
  readonly #requests = new LatestRequest();
  #stopLooking = noop;
  #isDisposed = false;

  constructor({ create = createFastLoginSessionToken, cache }: SessionTokenStoreOptions) {
    this.$ = { state$: this.#state$ };
    this.#create = create;
    this.#cache = cache;
  }

  /** Gets the token that is still valid, or a new one. */
  async load(): Promise<void> {
    if (/loading|ready/.test(this.#state$.peek().kind)) return;
    await this.#take(async () => (await this.#cache.read()) ?? this.#request());
  }

  /** Gets a new token, whatever there is. */
  async regenerate(): Promise<void> {
    await this.#take(() => this.#request());
  }

  dispose(): void {
    this.#isDisposed = true;
    this.#requests.dispose();
    this.#stopLooking();
  }

  async #request(): Promise<CachedSessionToken> {
    const { session_token: sessionToken, expires_in } = await this.#create();
    return { sessionToken, expiresAt: Date.now() + sessionTokenTtl(expires_in) * 1000 };
  }

  async #take(request: () => Promise<CachedSessionToken>): Promise<void> {
    this.#stopLooking();
    this.#state$.set({ kind: "loading" });
    try {
      await this.#requests.run(request, (token) => void this.#keep(token));
    } catch (error) {
      console.error("[PageWebChatImageGuide] Failed to create fast login session token:", error);
      this.#cache.clear();
      this.#state$.set({ kind: "failed", error });
    }
  }

  async #keep(token: CachedSessionToken): Promise<void> {
    const { sessionToken, expiresAt } = token;
    this.#state$.set({ kind: "ready", sessionToken });
    this.#stopLooking = every(lookEveryMs, () => {
      if (Date.now() < expiresAt) return;
      this.#stopLooking();
      this.#cache.clear();
      this.#state$.set({ kind: "none" });
    });
    await this.#cache.write(token);
    // Whoever has signed out meanwhile leaves nothing here.
    if (this.#isDisposed) this.#cache.clear();
  }
}

export const sessionTokenStoreOf = storePerUser(
  "sessionTokenStore",
  ({ user }) => new SessionTokenStore({ cache: cachedSessionToken(user.uid) }),
);
