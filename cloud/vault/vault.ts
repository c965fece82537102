import { randomBytes, randomUUID } from "node:crypto";
import type { Credential, SecretInput, SignInRequest, SignInReturn, Vaultlet } from "#/contracts/vault";
import { HttpError } from "../http/http-error";
import type { Clock, CloudState } from "../service";

const sessionMs = 10 * 60 * 1000;

/** A sign-in with another service that somebody has begun. */
interface SignInSession extends SignInRequest {
  readonly uid: string;
  /** Of the credential that it renews, if it does. */
  readonly id: string | undefined;
  readonly expiresAt: number;
  /** Present once the other service has agreed. */
  readonly authToken?: string;
}

/** Everybody's secrets, and their credentials for other services. */
export class Vault {
  readonly #state: CloudState;
  readonly #clock: Clock;
  readonly #sessions: Map<string, SignInSession>;

  constructor(state: CloudState, clock: Clock) {
    this.#state = state;
    this.#clock = clock;
    this.#sessions = state.collection("vault-sign-ins");
  }

  itemsOf(uid: string): Map<string, Vaultlet> {
    return this.#state.collection("vault", uid);
  }

  saveSecret(uid: string, input: SecretInput, id: string = randomUUID()): string {
    this.itemsOf(uid).set(id, { ...input, id, kind: "secret", updatedAt: this.#clock.now() });
    return id;
  }

  /** Answers the id of a session that the other service's page gets. */
  beginSignIn(uid: string, request: SignInRequest, id?: string): string {
    const now = this.#clock.now();
    for (const [key, { expiresAt }] of this.#sessions) if (expiresAt <= now) this.#sessions.delete(key);
    const sessionID = randomBytes(24).toString("base64url");
    this.#sessions.set(sessionID, { ...request, uid, id, expiresAt: now + sessionMs });
    return sessionID;
  }

  sessionOf(sessionID: string): SignInSession {
    const session = this.#sessions.get(sessionID);
    if (session && session.expiresAt > this.#clock.now()) return session;
    throw new HttpError(404, "This sign-in has ended", "NOT_FOUND");
  }

  /** The other service lets us in: answers the address to which its page leads. */
  allow(sessionID: string): string {
    const session = this.sessionOf(sessionID);
    const authToken = randomBytes(24).toString("base64url");
    this.#sessions.set(sessionID, { ...session, authToken });
    const url = new URL(session.callbackURL);
    url.searchParams.set("sessionID", sessionID);
    url.searchParams.set("authToken", authToken);
    return url.href;
  }

  refuse(sessionID: string): void {
    this.#sessions.delete(sessionID);
  }

  /** Only who has begun a sign-in can finish it: a link from somebody else puts nothing into one's vault. */
  finishSignIn(uid: string, { sessionID, authToken }: SignInReturn): string {
    const session = this.sessionOf(sessionID);
    if (session.uid !== uid || session.authToken !== authToken)
      throw new HttpError(403, "This sign-in was begun by somebody else", "FORBIDDEN");
    this.#sessions.delete(sessionID);
    const { id = randomUUID(), name, type, isUserDefined, clientID, clientSecret, scope } = session;
    const credential: Credential = {
      id,
      name,
      kind: "credential",
      type,
      updatedAt: this.#clock.now(),
      metadata: { isUserDefined },
      ...(clientID && clientSecret && { value: { clientID, clientSecret, ...(scope && { scope }) } }),
    };
    this.itemsOf(uid).set(id, credential);
    return id;
  }
}
