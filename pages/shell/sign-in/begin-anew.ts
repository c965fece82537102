import type { User } from "#/contracts/users";

const ownerKey = "zavik-session-user";

/** Loads the page again at an address, so that nothing in its memory is left of one user for the next. */
export function beginAnew(address: string): void {
  history.replaceState(null, "", address);
  location.reload();
}

/** Browsers bring pages back as they were left. Their user may have signed out since, so they load again instead. */
export function beginAnewOnReturn(): void {
  addEventListener("pagehide", () => (document.body.hidden = true)); // nothing of them is seen meanwhile
  addEventListener("pageshow", ({ persisted }) => {
    if (persisted) location.reload();
  });
}

/** Drops what this window has stored for another user, such as drafts. What a guest wrote stays for who signs in. */
export function claimSessionStorage({ uid }: User): void {
  const owner = sessionStorage.getItem(ownerKey);
  if (owner && owner !== uid) sessionStorage.clear();
  sessionStorage.setItem(ownerKey, uid);
}
