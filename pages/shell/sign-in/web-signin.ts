import { deployment } from "#/pages/client/deployment";
import { routes } from "#/pages/client/routes";
import { logoutFromServer } from "./account-service";
import { reloadAt } from "./page-owner";

/** Leaves the page for the web application's sign-in, which comes back to `target`. */
export async function startWebLogin(target: string = location.href): Promise<void> {
  const url = new URL(routes.signIn, deployment().webAppURL);
  url.searchParams.set("redirect", target);
  location.assign(url);
}

/** Fails when the user is still signed in. Otherwise the page is left, and the answer never comes. */
export async function signOutOfWeb(): Promise<void> {
  await logoutFromServer();
  sessionStorage.clear();
  reloadAt(routes.chat);
  await new Promise<never>(() => {});
}
