import type { ServiceEvents, ServiceId } from "#/channel/service-id";

export const signinServiceId: ServiceId<Signin> = "deva-diduded/signin-service";

export interface SigninEvents {
  /** A sign-in link was opened. Any web page can open one: take an id only after this page has begun a sign-in. */
  requestSignin: { readonly authID?: string };
  signoutSuccess: void;
}

/** The session cookies of the window, and the way back from a sign-in in the browser. */
export interface Signin {
  readonly serverEvents: ServiceEvents<SigninEvents>;
  /** Tells whether a session cookie is there; the session may have expired in the cloud. */
  isUserSignedIn(): Promise<boolean>;
  /** Deletes every cookie of the window. */
  clearSessionCookies(): Promise<void>;
  /** The scheme of the links that lead back to this program, for the launcher page. */
  getURLScheme(): Promise<string>;
}
