import { deployment } from "./deployment";
import { routes } from "./routes";

interface SignInOptions {
  /** Where the browser comes back to: a page of ours. */
  readonly redirect?: string;
  /** The invitation with which somebody new is to register. */
  readonly invitationCode?: string;
}

/** Where the web application signs people in. */
export function signInUrl({ redirect = location.href, invitationCode }: SignInOptions = {}): URL {
  const url = new URL(routes.signIn, deployment().webAppURL);
  url.searchParams.set("redirect", redirect);
  if (invitationCode) {
    url.searchParams.set("mode", "signup");
    url.searchParams.set("register_invite_code", invitationCode);
  }
  return url;
}
