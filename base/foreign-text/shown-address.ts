import { shownLine } from "./shown-line";

/**
 * An address as one sees it, with the host to which it leads. As it was written, a name before the host or a sign that looks
 * like a "/" could make it read as somebody else's.
 */
export function shownAddress(address: string): string {
  const origin = URL.canParse(address) ? new URL(address).origin : "null"; // as of one that has no host
  return shownLine(origin === "null" ? address : address.replace(/^\s*\w+:[\\/]*[^\\/?#]*/, () => origin));
}
