import { CachedLoader } from "#/base/cached-loader";
import { chunksOf } from "#/base/saved-media/transfer";
import { askInTurn } from "#/pages/client/ask-in-turn";
import { describeImage } from "#/pages/client/pictures/image-size";
import { describeTracks } from "./describe-tracks";

interface MediaFacts {
  /** In bytes. */
  readonly size?: number | undefined;
  /** How the content is coded, and how large its picture is. */
  readonly tracks?: string | undefined;
}

/** What is known of films, sounds and pictures, by their addresses. */
export const mediaFacts = new CachedLoader<string, MediaFacts>(
  (address) => askInTurn(address, (limit) => loadFacts(address, limit?.signal)),
  { capacity: 200 },
);

async function loadFacts(address: string, limit?: AbortSignal): Promise<MediaFacts> {
  const request = new AbortController();
  limit?.addEventListener("abort", () => request.abort());
  try {
    const response = await fetch(address, { signal: request.signal });
    if (!response.ok) return {};
    const size = Number(response.headers.get("content-length")) || undefined;
    const type = response.headers.get("content-type") ?? "";
    if (type.startsWith("image/")) return { size, tracks: await describeImage(chunksOf(response)) };
    if (!/mp4|quicktime/.test(type)) return { size };
    return { size, tracks: await describeTracks(chunksOf(response)).catch(() => undefined) };
  } finally {
    request.abort(); // the rest is the player's
  }
}
