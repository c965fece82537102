/** No server takes longer ones, and whatever handles them takes its time for each letter. */
const longest = 50_000;

/** Tells whether a browser may be sent there: an address from outside may name a script or a program. */
export function isWebAddress(address: unknown): address is string {
  if (typeof address !== "string" || address.length > longest || !URL.canParse(address)) return false;
  return /^https?:$/.test(new URL(address).protocol);
}
