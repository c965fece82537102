import { encodePathSegment } from "#/base/url-path";

/** A package's name for an address: the "@" and the "/" of a scoped one stay, as the services expect them. */
export function encodePackageName(name: string): string {
  return name.split("/").map(encodePathSegment).join("/").replaceAll("%40", "@");
}
