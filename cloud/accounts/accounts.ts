import { randomBytes, randomUUID } from "node:crypto";
import type { IncomingHttpHeaders } from "node:http";
import type { AuthId, SessionToken, User, UserSummary } from "#/contracts/users";
import type { Clock, CloudState } from "../service";

const sessionSeconds = 30 * 24 * 3600;
const tokenSeconds = 1800;
const authIdSeconds = 300;

/** Who made what the cloud offers. */
export const officialTeam: UserSummary = {
  uid: "zavik-team",
  username: "zavik",
  nickname: "ZAVIK",
  url: "",
  role: "official",
};

const firstUsers: User[] = [
  { uid: "alex", username: "alex", nickname: "Alex Morgan", email: "alex@example.com", url: "" },
  { uid: "linxiao", username: "linxiao", nickname: "林晓", email: "linxiao@example.com", url: "" },
];

interface Pass {
  readonly uid: string;
  /** Milliseconds since the epoch. */
  readonly expiresAt: number;
}

/** The users, and what proves who they are: sessions, and ids that are exchanged for one once. */
export class Accounts {
  readonly #clock: Clock;
  readonly #users: Map<string, User>;
  readonly #sessions: Map<string, Pass>;
  readonly #authIds: Map<string, Pass>;
  /** Under "uid": whom the next browser is signed in as without asking. */
  readonly #nextSignIn: Map<string, string>;

  constructor(state: CloudState, clock: Clock) {
    this.#clock = clock;
    this.#users = state.collection("users");
    this.#sessions = state.collection("sessions");
    this.#authIds = state.collection("auth-ids");
    this.#nextSignIn = state.collection("next-sign-in");
    if (this.#users.size === 0) {
      for (const user of firstUsers) this.#users.set(user.uid, user);
      this.#nextSignIn.set("uid", firstUsers[0]!.uid);
    }
  }

  get users(): User[] {
    return [...this.#users.values()];
  }

  get nextUser(): User | undefined {
    return this.#users.get(this.#nextSignIn.get("uid") ?? "");
  }

  find(uid: string): User | undefined {
    return this.#users.get(uid);
  }

  create(nickname: string): User {
    const uid = randomUUID();
    const username = nickname.toLowerCase().replaceAll(/[^\p{L}\p{N}]+/gu, "");
    const user: User = { uid, username, nickname, email: `${uid.slice(0, 8)}@example.com`, url: "" };
    this.#users.set(uid, user);
    return user;
  }

  userOf({ headers }: { headers: IncomingHttpHeaders }): User | undefined {
    const pass = this.#validPass(this.#sessions, sessionOf(headers));
    return pass && this.#users.get(pass.uid);
  }

  /** Answers the cookies that keep the user signed in. */
  signIn(user: User): string[] {
    this.#nextSignIn.set("uid", user.uid);
    return sessionCookies(this.#issue(this.#sessions, user, sessionSeconds), sessionSeconds);
  }

  /** Answers the cookies that take the others away. The next browser is asked who it is. */
  signOut(headers: IncomingHttpHeaders): string[] {
    this.#sessions.delete(sessionOf(headers) ?? "");
    this.#nextSignIn.clear();
    return sessionCookies("", 0);
  }

  createAuthId(user: User): AuthId {
    const authID = this.#issue(this.#authIds, user, authIdSeconds);
    return { authID, expireAt: Math.floor(this.#clock.now() / 1000) + authIdSeconds };
  }

  /** The user to whom the id belongs, once. */
  takeAuthId(authID: string): User | undefined {
    const pass = this.#validPass(this.#authIds, authID);
    this.#authIds.delete(authID);
    return pass && this.#users.get(pass.uid);
  }

  createSessionToken(user: User): SessionToken {
    return { session_token: this.#issue(this.#sessions, user, tokenSeconds), expires_in: tokenSeconds };
  }

  #issue(passes: Map<string, Pass>, { uid }: User, seconds: number): string {
    const now = this.#clock.now();
    for (const [id, { expiresAt }] of passes) if (expiresAt <= now) passes.delete(id);
    const id = randomBytes(24).toString("base64url");
    passes.set(id, { uid, expiresAt: now + seconds * 1000 });
    return id;
  }

  #validPass(passes: Map<string, Pass>, id: string | undefined): Pass | undefined {
    const pass = id === undefined ? undefined : passes.get(id);
    return pass && pass.expiresAt > this.#clock.now() ? pass : undefined;
  }
}

function sessionOf({ authorization, cookie }: IncomingHttpHeaders): string | undefined {
  return (
    /^Bearer (.+)$/.exec(authorization ?? "")?.[1] ?? /(?:^|; *)zavik-token=([^;]+)/.exec(cookie ?? "")?.[1]
  );
}

/** To the client's pages every service is another site, which such cookies alone reach; `Max-Age` lets them outlive a restart. */
function sessionCookies(session: string, seconds: number): string[] {
  const attributes = `Path=/; Max-Age=${seconds}; SameSite=None; Secure`;
  return [
    `zavik-token=${session}; ${attributes}; HttpOnly`,
    `zavik-signed-in=${session && "1"}; ${attributes}`,
  ];
}
