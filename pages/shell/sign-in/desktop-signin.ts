import { cell, type Readable } from "#/base/cell";
import type { Dispose, Disposable } from "#/base/lifetime";
import { noop } from "#/base/noop";
import type { HostActions } from "#/contracts/host/host-actions";
import { type Signin, type SigninEvents, signinNonceKey } from "#/contracts/host/signin";
import type { Telemetry } from "#/contracts/host/telemetry";
import type { TelemetryEvent, TelemetryProperties } from "#/contracts/host/telemetry-events";
import { ConnectionError } from "#/pages/client/connection-error";
import { deployment } from "#/pages/client/deployment";
import { flushPage } from "#/pages/client/flush-with-page";
import { routes } from "#/pages/client/routes";
import { clearAuthRouteLoaderCache, fetchUserProfile } from "#/pages/client/user-profile";
import { forgetUser } from "#/pages/session/forget-user";
import { exchangeAuthID, logoutFromServer } from "./account-service";
import { reloadAt } from "./page-owner";

export type SigninState =
  | { readonly kind: "checking" }
  /** `failed` tells that the last attempt did. */
  | { readonly kind: "signed-out"; readonly failed: boolean }
  | { readonly kind: "opening-browser" }
  | { readonly kind: "in-browser" }
  | { readonly kind: "signed-in" };

interface Services {
  readonly host: Pick<HostActions, "openExternal">;
  readonly signin: Signin;
  readonly telemetry: Pick<Telemetry, "capture">;
}

/** What follows when the browser comes back. */
interface Attempt {
  readonly succeed: () => void;
  readonly fail: (error: unknown) => void;
}

/**
 * Signs the user of this window in and out. The system's browser does the signing in, and comes back with an id that is
 * exchanged for the session's cookies.
 */
export class DesktopSignin implements Disposable {
  readonly $: { readonly state$: Readable<SigninState> };

  readonly #state$ = cell<SigninState>({ kind: "checking" });
  readonly #services: Services;
  readonly #reload: (address: string) => void;
  readonly #stopListening: Dispose;
  /**
   * Any web page can open a link with an id of its own, and would so sign the user in as somebody else. So an id counts
   * only when the host knows its link for that of the sign-in which began here.
   */
  #attempt: Attempt | undefined;
  readonly #processedAuthIDs = new Set<string>();
  #completing = Promise.resolve();
  /** Where the pages were when they asked for a sign-in. */
  #returnTo: string | undefined;

  /** `reload` loads the page again at an address, so that nothing of one user is left for the next. */
  constructor(services: Services, reload: (address: string) => void = reloadAt) {
    this.$ = { state$: this.#state$ };
    this.#services = services;
    this.#reload = reload;
    this.#stopListening = services.signin.serverEvents.on("requestSignin", (link) => {
      // One after the other: the first one that succeeds ends the sign-in.
      this.#completing = this.#completing.then(() => this.#complete(link));
    });
    void this.#check();
  }

  /** Opens the browser. The pages, if they ask for it, are left, and open again at `target` once somebody is signed in. */
  readonly startLogin = async (target?: string): Promise<void> => {
    if (this.#state$.peek().kind === "signed-in") this.#returnTo = target ?? location.href;
    this.#state$.set({ kind: "opening-browser" });
    await this.#openBrowser({
      succeed: () => {
        if (this.#returnTo) this.#reload(this.#returnTo);
        else this.#state$.set({ kind: "signed-in" });
      },
      fail: () => this.#state$.set({ kind: "signed-out", failed: true }),
    });
    // The browser may have come back already.
    if (this.#state$.peek().kind === "opening-browser") this.#state$.set({ kind: "in-browser" });
  };

  /** Opens the browser too, but the pages stay as they are. Ends when somebody has signed in. */
  readonly signInAgain = (): Promise<void> =>
    new Promise((succeed, fail) => void this.#openBrowser({ succeed, fail }));

  /** Ends the sign-in that runs, and offers another start. */
  goBack(): void {
    this.#attempt = undefined;
    this.#state$.set({ kind: "signed-out", failed: false });
  }

  /** Fails when the user is still signed in. Otherwise the page is left, and the answer never comes. */
  readonly signOut = async (): Promise<void> => {
    // A service that can't be reached must not keep anybody signed in.
    await logoutFromServer(AbortSignal.timeout(5000)).catch((error: unknown) => {
      console.warn("[deva-diduded] failed to notify backend logout", error);
    });
    try {
      await this.#services.signin.clearSessionCookies();
    } catch (error) {
      console.error("[deva-diduded] failed to clear session cookies", error);
      throw error;
    }
    await this.#forgetUser();
    this.#reload("/");
    await new Promise<never>(() => {});
  };

  dispose(): void {
    this.#stopListening();
    this.#state$.dispose();
  }

  async #check(): Promise<void> {
    let signedIn = false;
    try {
      signedIn = await this.#services.signin.isUserSignedIn();
    } catch (error) {
      console.error("[deva-diduded] failed to check signin status", error);
    }
    this.#state$.set(signedIn ? { kind: "signed-in" } : { kind: "signed-out", failed: false });
  }

  async #openBrowser(attempt: Attempt): Promise<void> {
    const { host, signin } = this.#services;
    this.#attempt = attempt;
    this.#capture("signin_started", { method: "browser" });
    try {
      const { urlScheme, nonce } = await signin.beginSignin();
      await host.openExternal(buildDesktopLoginUrl(urlScheme, nonce));
    } catch (error) {
      console.error("[deva-diduded] failed to open the browser", error);
      this.#attempt = undefined;
      attempt.fail(error);
    }
  }

  async #complete({ authID, isOurs }: SigninEvents["requestSignin"]): Promise<void> {
    if (!authID || !isOurs || this.#processedAuthIDs.has(authID)) return;
    const attempt = this.#attempt;
    if (!attempt && this.#state$.peek().kind !== "signed-in") return;
    this.#processedAuthIDs.add(authID);
    if (!attempt) return this.#replaceUser(authID);
    try {
      await exchangeAuthID(authID);
      clearAuthRouteLoaderCache();
      if (!(await fetchUserProfile())) throw new Error("The new session was refused");
    } catch (error) {
      console.error("[deva-diduded] failed to complete signin callback", error);
      attempt.fail(error);
      this.#capture("signin_failed", { method: "browser", error_category: signinErrorCategory(error) });
      return;
    }
    this.#attempt = undefined;
    this.#capture("signin_succeeded", { method: "browser" });
    attempt.succeed();
  }

  /** The browser still offers to choose another account when it has led back. */
  async #replaceUser(authID: string): Promise<void> {
    const former = await fetchUserProfile().catch(noop);
    if (!former) return; // nobody can tell whether it is another one
    await flushPage(); // or else it would be saved in the next user's name
    try {
      await exchangeAuthID(authID);
    } catch (error) {
      console.error("[deva-diduded] failed to change the account", error);
      return;
    }
    clearAuthRouteLoaderCache();
    const user = await fetchUserProfile().catch(noop);
    if (user?.uid === former.uid) return;
    if (!user) return this.#reload(location.href); // it may still be the same one, who then goes on there
    this.#capture("signin_succeeded", { method: "browser" });
    await this.#forgetUser();
    this.#reload("/");
  }

  async #forgetUser(): Promise<void> {
    await forgetUser();
    await this.#services.signin.removeTraces().catch((error: unknown) => {
      console.error("[deva-diduded] failed to remove the user's traces", error);
    });
  }

  #capture<Event extends TelemetryEvent>(event: Event, properties: TelemetryProperties<Event>): void {
    this.#services.telemetry.capture(event, properties).catch(() => {});
  }
}

/** The page that signs a desktop application in with what the browser knows of its user. */
function buildDesktopLoginUrl(protocol: string, nonce: string): string {
  const url = new URL(routes.launcher, deployment().webAppURL);
  url.searchParams.set("protocol", protocol);
  url.searchParams.set(signinNonceKey, nonce);
  return url.href;
}

const signinErrorCategory = (error: unknown) =>
  error instanceof ConnectionError ? "network" : "verify_failed";
