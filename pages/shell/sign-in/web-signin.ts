import { noop } from "#/base/noop";
import { sleep } from "#/base/sleep";
import { generateUuid } from "#/base/uuid";
import { routes } from "#/pages/client/routes";
import { signInUrl } from "#/pages/client/sign-in-url";
import { forgetUser } from "#/pages/session/forget-user";
import { logoutFromServer } from "./account-service";
import { disownSessionStorage, reloadAt } from "./page-owner";

const signInTab = "zavik-sign-in";
/** A frame from outside with the tab's name would get the sign-in in its place, so nobody can guess it. */
const tabName = `${signInTab}-${generateUuid()}`;

let signOuts: BroadcastChannel | undefined;
/** The other tabs; this one doesn't hear what it says itself. */
const otherTabs = () => (signOuts ??= new BroadcastChannel("zavik-sign-outs"));

/** Leaves the page for the web application's sign-in, which comes back to `target`. */
export async function startWebLogin(target?: string): Promise<void> {
  location.assign(signInUrl({ redirect: target }));
}

/** Signs in in a tab of its own, so that the page stays as it is. Ends when that tab is closed. */
export async function signInBeside(): Promise<void> {
  const tab = open(signInUrl(), tabName);
  if (!tab) throw new Error("The browser opens no tab for the sign-in");
  while (!tab.closed) await sleep(300); // nothing else tells it
}

/** The tab in which somebody has signed in comes back to the pages, and has done its work. */
export function closeSignInTab(): void {
  if (opener && window.name.startsWith(signInTab)) close();
}

/** Fails when the user is still signed in. Otherwise the page is left, and the answer never comes. */
export async function signOutOfWeb(): Promise<void> {
  await logoutFromServer();
  otherTabs().postMessage(null);
  await leavePage();
  await new Promise<never>(() => {});
}

/** Lets somebody else sign in. Other tabs would go on as the former user, and what is done there be the next one's. */
export async function switchWebAccount(): Promise<void> {
  // Whoever is still signed in can be left on the sign-in page too.
  await logoutFromServer().then(() => otherTabs().postMessage(null), noop);
  await startWebLogin();
}

/** Whoever signs out in one tab leaves all of them: the next one there would still see what was open, secrets included. */
export function followSignOuts(): void {
  otherTabs().addEventListener("message", () => void leavePage());
}

async function leavePage(): Promise<void> {
  // A field hands over its text when it is left. What the service no longer takes waits here for its user.
  (document.activeElement as HTMLElement | null)?.blur();
  await forgetUser();
  disownSessionStorage();
  reloadAt(routes.chat);
}
