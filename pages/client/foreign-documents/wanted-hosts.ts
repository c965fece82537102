import { shownHost } from "#/base/foreign-text/shown-host";
import { fieldsOf } from "#/base/read-fields";
import { isWebAddress } from "#/base/web-address";
import { isOwnService } from "../own-address";

/** More would cover the page that asks for them. It asks for the next ones once it has these. */
const mostHosts = 8;

/** The places that the user has let a document reach, until the program ends. */
const letIn = new Map<string, readonly string[]>();

export const reachableFrom = (html: string): readonly string[] => letIn.get(html) ?? [];

/** Answers all that the document may reach now. */
export function letReach(html: string, origins: readonly string[]): readonly string[] {
  const reachable = [...reachableFrom(html), ...origins];
  letIn.set(html, reachable);
  return reachable;
}

/** The place that a document tells it has wanted to reach and may not. */
export function wantedOrigin(message: unknown): string | undefined {
  const { kind, url } = fieldsOf(message);
  return kind === "refused" && isWebAddress(url) ? new URL(url).origin : undefined;
}

/** What lies at the first leads on to the second. To be asked twice would start a page anew in the middle of its use. */
const fonts = ["https://fonts.googleapis.com", "https://fonts.gstatic.com"] as const;

/** Adds a place that people can let a document reach. */
export function withWanted(known: readonly string[], origin: string): readonly string[] {
  if (origin === location.origin || isOwnService(origin)) return known; // files beside it, which nobody has
  if (known.includes(origin)) return known;
  const wanted = origin === fonts[0] ? fonts : [origin];
  return [...new Set([...known, ...wanted])].slice(0, mostHosts);
}

export const namesOf = (origins: readonly string[]): string => origins.map(shownHost).join(", ");
