import { sleep } from "#/base/sleep";
import type { User } from "#/pages/client/records/user";
import { clearAuthRouteLoaderCache, fetchUserProfile } from "#/pages/client/user-profile";
import { ownerKey, takeKeptDrafts } from "./kept-drafts";

const longestWaitMs = 3000;

/** Loads the page again at an address, so that nothing in its memory is left of one user for the next. */
export function reloadAt(address: string): void {
  history.replaceState(null, "", address);
  location.reload();
}

/** Browsers bring a page back as it was left. One whose user isn't there any more begins anew, and nobody sees it before. */
export function checkPageOnReturn(): void {
  addEventListener("pagehide", () => (document.body.hidden = true));
  addEventListener("pageshow", ({ persisted }) => {
    if (persisted) void showToItsUser();
  });
}

async function showToItsUser(): Promise<void> {
  const formerId = await currentUserId();
  clearAuthRouteLoaderCache();
  if ((await currentUserId()) === formerId) document.body.hidden = false;
  else location.reload();
}

async function currentUserId(): Promise<string | undefined> {
  const user = await fetchUserProfile().catch(() => undefined);
  return user?.uid;
}

/** Drops what this window has stored for another user, such as drafts. What a guest wrote stays for who signs in. */
export async function claimSessionStorage({ uid }: User): Promise<void> {
  const owner = sessionStorage.getItem(ownerKey);
  if (owner && owner !== uid) sessionStorage.clear();
  // The browser's database may take long to open. Nobody should wait for drafts before they see anything.
  await Promise.race([takeKeptDrafts(uid, !owner), sleep(longestWaitMs)]);
  sessionStorage.setItem(ownerKey, uid);
}

/** What is written from now on is a guest's, and not the former user's. */
export function disownSessionStorage(): void {
  sessionStorage.removeItem(ownerKey);
}
