import { isDesktopApp } from "./desktop";
import { backendEndpoints } from "./endpoints";

/** The page to which a checkout returns: the given one when a browser can open it, else the web application's. */
export function billingPageUrl(address?: string): string {
  const given = address && URL.canParse(address) ? new URL(address) : undefined;
  if (given && /^https?:$/.test(given.protocol) && !isOwnDesktopPage(given)) return given.href;
  const url = new URL("/billing", backendEndpoints.consoleURL);
  url.hostname = url.hostname.replace(/^console\./, "chat.");
  return url.href;
}

/** The desktop application's pages may stand at an http address that exists in its own window only. */
function isOwnDesktopPage(url: URL): boolean {
  return isDesktopApp && url.origin === globalThis.location?.origin;
}
