import type { ServiceEvents, ServiceId } from "#/channel/service-id";

export const signinServiceId: ServiceId<Signin> = "deva-diduded/signin-service";

/** What names a sign-in in the address of the launcher page, and in the links with which that leads back. */
export const signinNonceKey = "desktop_login_nonce";

export interface SigninEvents {
  /**
   * A sign-in link was opened. Any web page can open one, with an id of its own: take only the id of a link that is ours,
   * which is to say that it bears the number of the last sign-in, and that this has not ended long ago.
   */
  requestSignin: { readonly authID?: string; readonly isOurs: boolean };
  signoutSuccess: void;
}

/** What the launcher page must know to lead back to this program. */
interface BegunSignin {
  /** Of the links that this program gets. */
  readonly urlScheme: string;
  /** Nobody else can guess it. */
  readonly nonce: string;
}

/** The session cookies of the window, and the way back from a sign-in in the browser. */
export interface Signin {
  readonly serverEvents: ServiceEvents<SigninEvents>;
  /** Tells whether a session cookie is there; the session may have expired in the cloud. */
  isUserSignedIn(): Promise<boolean>;
  /** Deletes every cookie of the window. */
  clearSessionCookies(): Promise<void>;
  /**
   * Removes what the browser keeps on the disk of answers, and of what the pages have deleted. Some of that can go at the next
   * start only.
   */
  removeTraces(): Promise<void>;
  /** Call it before the launcher page is opened. */
  beginSignin(): Promise<BegunSignin>;
}
