import { foreignPlace, nearbyPlace } from "#/pages/client/own-address";

/** What the user has asked for stays when its place comes into sight again. */
const wanted = new Set<string>();

export function wantAddress(address: string): void {
  wanted.add(address);
}

/**
 * The place of an address that loads only when the user wants it. One that a text names can lead anywhere, and asking for it
 * tells that place whatever the writer put into the address. What a tool or a sender hands over loads at once, but for what
 * lies in the user's own network: the devices there do what they are asked.
 */
export function placeToAskFor(address: string, isFromText: boolean): URL | undefined {
  if (wanted.has(address)) return undefined;
  return isFromText ? foreignPlace(address) : nearbyPlace(address);
}
