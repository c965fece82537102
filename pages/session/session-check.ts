import { cell, type Readable } from "#/base/cell";
import type { Disposable, Dispose } from "#/base/lifetime";
import { singleFlight } from "#/base/single-flight";
import { sessionEvents } from "#/pages/client/authorized-fetch";
import { requestUserProfile } from "#/pages/client/user-profile";
import { storePerUser } from "./web-store";

/** Whom the services take the page's user for: the same, nobody any more, or somebody else. */
type Session = "valid" | "ended" | "replaced";

/** Finds out whether the user's session has ended, when a service has refused them. */
export class SessionCheck implements Disposable {
  readonly $: { readonly session$: Readable<Session> };

  readonly #session$ = cell<Session>("valid");
  readonly #userId: string;
  readonly #stopListening: Dispose;

  constructor(userId: string) {
    this.$ = { session$: this.#session$ };
    this.#userId = userId;
    this.#stopListening = sessionEvents.on("unauthorized", () => {
      if (this.#session$.peek() === "valid") void this.check();
    });
  }

  /** Asks who is signed in. Where nobody can tell, all stays as it is. */
  readonly check = singleFlight(async (): Promise<void> => {
    try {
      const user = await requestUserProfile();
      const hadEnded = this.#session$.peek() === "ended";
      this.#session$.set(user ? (user.uid === this.#userId ? "valid" : "replaced") : "ended");
      if (hadEnded && this.#session$.peek() === "valid") sessionEvents.emit("renewed");
    } catch (error) {
      console.warn("[session] it is not known whether the user is still signed in", error);
    }
  });

  dispose(): void {
    this.#stopListening();
    this.#session$.dispose();
  }
}

export const sessionCheckOf = storePerUser("sessionCheck", ({ user }) => new SessionCheck(user.uid));
