/** No server takes longer ones, and whatever handles them takes its time for each letter. */
export const longestAddress = 50_000;

/** A name or a number. To a content policy "https://*" is every host there is. */
const realHost = /^(?:[\w.-]+|\[[\da-f:.]+\])$/i;

/** Tells whether a browser may be sent there: an address from outside may name a script or a program. */
export function isWebAddress(address: unknown): address is string {
  if (typeof address !== "string" || address.length > longestAddress || !URL.canParse(address)) return false;
  const { protocol, hostname } = new URL(address);
  return /^https?:$/.test(protocol) && realHost.test(hostname);
}
