import { shownLine } from "#/base/foreign-text/shown-line";
import { encodePathSegment } from "#/base/url-path";

/** A package's name for an address: the "@" and the "/" of a scoped one stay, as the services expect them. */
export function encodePackageName(name: string): string {
  return name.split("/").map(encodePathSegment).join("/").replaceAll("%40", "@");
}

/** The name that a service tells, if an address can hold it. */
export function packageNameOf(value: unknown): string | undefined {
  try {
    return typeof value === "string" && encodePackageName(value) ? value : undefined;
  } catch {
    return undefined;
  }
}

/** What an author calls a package or a block. Nothing is found by it, so it is read as all will show it. */
export function packageTitleOf(value: unknown): string | undefined {
  return typeof value === "string" ? shownLine(value) : undefined;
}
