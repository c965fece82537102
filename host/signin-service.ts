import { randomUUID } from "node:crypto";
import { isRecent } from "#/base/is-recent";
import { ConnectionService } from "#/channel/connection-service";
import { type Signin, type SigninEvents, signinNonceKey, signinServiceId } from "#/contracts/host/signin";
import type { ShellSession } from "./shell/shell";
import type { Traces } from "./traces/traces";

const signinCookies = new Set(["zavik-signed-in", "zavik-token"]);

/** So long after the first link of a sign-in the browser may still choose another account for it. */
const maySwitchForMs = 900_000;

/** Leads the pages back from a sign-in in the browser, and knows the cookies that keep it. */
export class SigninService extends ConnectionService<SigninEvents> implements Signin {
  readonly #session: ShellSession;
  readonly #urlScheme: string;
  readonly #traces: Traces;
  /** The sign-in that the pages have begun last. It takes as long as it takes: people may have to register first. */
  #begun: { readonly nonce: string; firstLinkAt?: number } | undefined;

  constructor(session: ShellSession, urlScheme: string, traces: Traces) {
    super(signinServiceId);
    this.#session = session;
    this.#urlScheme = urlScheme;
    this.#traces = traces;
  }

  async beginSignin() {
    const nonce = randomUUID();
    this.#begun = { nonce };
    return { urlScheme: this.#urlScheme, nonce };
  }

  /** Hands the id of a sign-in link to the pages. Any other link is none of this application's. */
  openLink(link: string): void {
    if (!link.startsWith(`${this.#urlScheme}://`) || !URL.canParse(link)) return;
    const { host, searchParams } = new URL(link);
    if (host !== "signin") return;
    this.send("requestSignin", {
      authID: searchParams.get("authID") ?? undefined,
      isOurs: this.#isOurs(searchParams.get(signinNonceKey)),
    });
  }

  async isUserSignedIn(): Promise<boolean> {
    const cookies = await this.#session.cookies();
    return cookies.some(({ name, value }) => signinCookies.has(name) && value !== "");
  }

  async clearSessionCookies(): Promise<void> {
    this.#begun = undefined;
    try {
      await this.#session.clearCookies();
    } catch (error) {
      console.error("Failed to clear cookies:", error);
      throw error;
    }
    this.send("signoutSuccess", undefined);
  }

  async removeTraces(): Promise<void> {
    this.#traces.removeAtNextStart();
    // It may take a while, and what is left of it goes at the next start.
    this.#session.clearCache().catch((error) => console.warn("[traces] the cache isn't cleared", error));
    // Else a program that is killed now would find again what has just been deleted.
    await Promise.all([this.#session.flushCookies(), this.#session.flushStorage()]);
  }

  #isOurs(nonce: string | null): boolean {
    const begun = this.#begun;
    if (!begun || begun.nonce !== nonce) return false;
    begun.firstLinkAt ??= Date.now();
    return isRecent(begun.firstLinkAt, maySwitchForMs);
  }
}
