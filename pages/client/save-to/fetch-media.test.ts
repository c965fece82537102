/*
 * Checks which address and cache mode `fetchMedia` hands to a stubbed `fetch`, with the page's
 * address and the clock fixed. Where the second column is `undefined`, the address must stay as it
 * is.
 */
import { expect, test, vi } from "vitest";
import { fetchMedia } from "./fetch-media";

test.each([
  ["https://a.test/cat.png?size=2&t=1", "https://a.test/cat.png?size=2&t=5"],
  ["cat.png", "https://page.test/chat/cat.png?t=5"],
  ["data:image/png;base64,AA==", undefined],
  ["blob:https://page.test/1", undefined],
  ["https://a.test/cat.png?Expires=9&Signature=a%2Fb", undefined],
  ["https://a.test/cat.png?X-Amz-Date=9&X-Amz-Signature=a", undefined],
  ["https://a.test/cat.png?x-oss-signature=a", undefined],
])("%s is fetched past the caches, without harm to its signature or content", async (url, changed = url) => {
  const fetch = vi.fn(async (_url: string | URL, _init: RequestInit) => new Response());
  vi.stubGlobal("fetch", fetch);
  vi.stubGlobal("document", { baseURI: "https://page.test/chat/1" });
  // The clock's 5 becomes `t=5`, which replaces an existing `t`.
  vi.setSystemTime(5);
  await fetchMedia(url);
  vi.useRealTimers();
  const [address, { cache }] = fetch.mock.calls[0]!;
  // Signed addresses stay unchanged but still skip the cache by `reload`.
  expect([String(address), cache]).toEqual([changed, /^http|^cat/.test(url) ? "reload" : undefined]);
});
