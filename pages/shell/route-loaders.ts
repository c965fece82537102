import { type LoaderFunctionArgs, redirect } from "react-router";
import type { User } from "#/pages/client/records/user";
import { routes } from "#/pages/client/routes";
import { fetchUserProfile, guestUser } from "#/pages/client/user-profile";
import { claimSessionStorage } from "./sign-in/page-owner";

/** Who uses the pages that are open to guests too. */
export async function loadUserOrGuest(): Promise<User> {
  const user = await fetchUserProfile();
  if (user) await claimSessionStorage(user);
  return user ?? guestUser;
}

/** Sends guests to the chat, where the layout asks them to sign in and then leads back. */
export async function requireUser({
  request,
}: Pick<LoaderFunctionArgs, "request">): Promise<Response | null> {
  if (await fetchUserProfile()) return null;
  const { pathname, search } = new URL(request.url);
  return redirect(`${routes.chat}?login=1&redirect=${encodeURIComponent(pathname + search)}`);
}
