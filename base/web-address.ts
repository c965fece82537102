/** Tells whether a browser may be sent there: an address from outside may name a script or a program. */
export function isWebAddress(address: unknown): address is string {
  return typeof address === "string" && URL.canParse(address) && /^https?:$/.test(new URL(address).protocol);
}
