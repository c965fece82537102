import { decodeUrlText } from "#/base/url-path";
import { takeLinkRequest } from "#/pages/client/link-request";
import { routes } from "#/pages/client/routes";
import { giveTimeAgain, giveTimeToSee } from "#/pages/client/unhurried";

/** Games in which one presses something more seldom than that are none. */
const gameMs = 1000;

/**
 * Pages from anywhere can open ours under the pointer, or the keys, of somebody who plays a fast game there. Where a single press
 * would run a stranger's package, copy what is secret or send a link's words, it counts only once they have had time to read.
 * All other pages take every press at once.
 */
export function guardOpenedPage({ pathname, search }: URL | Location): void {
  const path = decodeUrlText(pathname).toLowerCase();
  const guarded = [`${routes.try}/`, routes.secrets, routes.imageGuide];
  const isGuarded = guarded.some((start) => path.startsWith(start));
  if (!isGuarded && !takeLinkRequest(new URLSearchParams(search))) return;
  giveTimeToSee(document.body, gameMs);
  document.addEventListener("visibilitychange", () => giveTimeAgain(document.body)); // it may have opened unseen
}
