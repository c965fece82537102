import { ConnectionService } from "#/channel/connection-service";
import { type Signin, type SigninEvents, signinServiceId } from "#/contracts/host/signin";
import type { ShellSession } from "./shell/shell";

const signinCookies = new Set(["zavik-signed-in", "zavik-token"]);

/** Leads the pages back from a sign-in in the browser, and knows the cookies that keep it. */
export class SigninService extends ConnectionService<SigninEvents> implements Signin {
  readonly #session: ShellSession;
  readonly #urlScheme: string;

  constructor(session: ShellSession, urlScheme: string) {
    super(signinServiceId);
    this.#session = session;
    this.#urlScheme = urlScheme;
  }

  async getURLScheme(): Promise<string> {
    return this.#urlScheme;
  }

  /** Hands the id of a sign-in link to the pages. Any other link is none of this application's. */
  openLink(link: string): void {
    if (!link.startsWith(`${this.#urlScheme}://`) || !URL.canParse(link)) return;
    const { host, searchParams } = new URL(link);
    if (host === "signin") this.send("requestSignin", { authID: searchParams.get("authID") ?? undefined });
  }

  async isUserSignedIn(): Promise<boolean> {
    const cookies = await this.#session.cookies();
    return cookies.some(({ name, value }) => signinCookies.has(name) && value !== "");
  }

  async clearSessionCookies(): Promise<void> {
    try {
      await this.#session.clearCookies();
    } catch (error) {
      console.error("Failed to clear cookies:", error);
      throw error;
    }
    this.send("signoutSuccess", undefined);
  }
}
