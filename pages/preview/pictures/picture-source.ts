import { LruMap } from "#/base/lru-map";

/** The encoded addresses of pictures that can be had under these alone. */
const encodedSources = new LruMap<string, string>(1000);

/** Where a picture can be had, as far as showing it has told. */
export function pictureSource(url: string): string {
  return encodedSources.get(url) ?? url;
}

export function rememberPictureSource(url: string, source: string): void {
  if (source !== url) encodedSources.set(url, source);
}

/** What else to ask for when an address fails: whoever put a name such as "100%.png" into it may have left it as it was. */
export function otherPictureSource(url: string): string | undefined {
  try {
    // Browsers read "\" as "/". Encoded, it would no longer end the name of a host, and lead to another one.
    const encoded = encodeURI(url.replaceAll("\\", "/"));
    return encoded === url ? undefined : encoded;
  } catch {
    return undefined; // half a character
  }
}
