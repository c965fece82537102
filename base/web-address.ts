/** No server takes longer ones, and whatever handles them takes its time for each letter. */
export const longestAddress = 50_000;

/** Reads an address from outside; nothing where it can't be one. */
export function readAddress(text: string): URL | undefined {
  return text.length <= longestAddress && URL.canParse(text) ? new URL(text) : undefined;
}

/** A name or a number. To a content policy "https://*" is every host there is. */
const realHost = /^(?:[\w.-]+|\[[\da-f:.]+\])$/i;

/** Tells whether a browser may be sent there: an address from outside may name a script or a program. */
export function isWebAddress(address: unknown): address is string {
  const url = typeof address === "string" ? readAddress(address) : undefined;
  return url !== undefined && /^https?:$/.test(url.protocol) && realHost.test(url.hostname);
}
