import { readAddress } from "./web-address";

/** Joins parts onto a base address with one "/" between them. */
export function joinUrlPath(base: string, ...parts: readonly string[]): string {
  let joined = base;
  for (const part of parts) {
    if (part === "" || part === "/") continue;
    if (joined === "") joined = part;
    else joined += (joined.endsWith("/") ? "" : "/") + part.replace(/^\.?\//, "");
  }
  return joined;
}

/** A name from outside as one segment of an address. Fails for one that would lead elsewhere. */
export function encodePathSegment(name: string): string {
  if (/^\.*$/.test(name)) throw new Error(`"${name}" is no name for an address`);
  return encodeURIComponent(name);
}

/** The name of the file at an address or a path; nothing where there is none. */
export function fileNameAt(address: string): string | undefined {
  const path = readAddress(address)?.pathname ?? address.split(/[?#]/, 1)[0]!;
  const name = path.split(/[/\\]/).findLast((segment) => segment !== "");
  return name && decodeUrlText(name);
}

/** URL-decodes a text; one that is no valid encoding stays as it is. */
export function decodeUrlText(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
