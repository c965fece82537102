import type { DeploymentSettings } from "#/contracts/deployment";
import { leadsNearby, leadsToActingService, leadsToStorage } from "#/contracts/own-services";
import { nameIn } from "./shell/headers";
import { type Headers, longestPicture, type PictureRule } from "./shell/shell";

/** Tells which pictures of the web the pages may show, and which films and sounds they may play. */
export function pictureRule(settings: DeploymentSettings, pageOrigin: string): PictureRule {
  /** Whoever is asked there takes the request for the user's wish: it has the user's cookies, or comes from beside. */
  function isDetour(url: string, place: string | undefined): boolean {
    if (place === undefined || !URL.canParse(place, url)) return false;
    const target = new URL(place, url).href;
    return [leadsToActingService, leadsNearby].some(
      (isGuarded) => isGuarded(settings, target) && !isGuarded(settings, url),
    );
  }

  return ({ url, status, headers }) => {
    if (url.startsWith(`${pageOrigin}/`)) return "shown";
    if (status >= 300 && status < 400)
      return isDetour(url, headerOf(headers, "location")) ? "refused" : "shown";
    // A drawing is a program: a thousand letters can take hours to draw, and the page that shows it waits. Its address
    // doesn't tell. The page has it drawn elsewhere.
    if (/svg/i.test(headerOf(headers, "content-type") ?? "")) return "read";
    const isStored = leadsToStorage(settings, url);
    // Some never end, or nearly. The browser reads some kinds anew with each piece that arrives, so such a picture stops the
    // page that shows it for good. What is stored has an end.
    const length = headerOf(headers, "content-length") ?? (isStored ? 0 : Infinity);
    if (!(Number(length) <= longestPicture)) return "shownWhole";
    // A few kilobytes can unfold into gigabytes. Many hosts name here what is no compression.
    const isCompressed = /gzip|deflate|\bbr\b|zstd|\bdc[bz]\b/i.test(
      headerOf(headers, "content-encoding") ?? "",
    );
    return isCompressed && !isStored ? "shownWhole" : "shown";
  };
}

const headerOf = (headers: Headers, name: string) => headers[nameIn(headers, name)]?.join();
