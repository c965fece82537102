import { requireSuccess } from "#/base/saved-media/transfer";
import { isWebAddress } from "#/base/web-address";
import { freshAddress } from "../fresh-address";

/**
 * Fetches a picture or another file past every cache: an answer that was kept for an element of the page may lack the
 * headers that let a script read it.
 */
export async function fetchMedia(url: string, signal?: AbortSignal): Promise<Response> {
  const address = new URL(url, document.baseURI).href;
  // The content itself, or what this page holds in memory.
  if (!isWebAddress(address)) return requireSuccess(await fetch(url, { signal }));
  return requireSuccess(await fetch(freshAddress(address, Date.now()), { signal, cache: "reload" }));
}
