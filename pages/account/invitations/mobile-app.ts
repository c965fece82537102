import { pageStorage } from "#/base/page-storage";

type Device = Pick<Navigator, "userAgent" | "platform" | "maxTouchPoints">;

/** Tells whether the mobile application may be here. An iPad says that it is a Mac, but no Mac can be touched. */
export function isIOSDevice({ userAgent, platform, maxTouchPoints }: Device = navigator): boolean {
  return /iPad|iPhone|iPod/i.test(userAgent + platform) || (platform === "MacIntel" && maxTouchPoints > 1);
}

/** True the first time in a tab: from then on the invitation opens in the application only when one asks for it. */
export function claimIOSDeepLinkAutoOpen(code: string, storage = pageStorage("sessionStorage")): boolean {
  const key = `zavik.creditInvite.autoOpenIOSDeepLink.${code}`;
  try {
    if (!code || !storage || storage.getItem(key) === "1") return false;
    storage.setItem(key, "1");
    return true;
  } catch {
    return false; // or else it would open again and again
  }
}
