import {
  leadsNearby,
  leadsToActingService,
  leadsToService,
  leadsToStorage,
  mediaDomains,
  storageOrigins,
} from "#/contracts/own-services";
import { deployment } from "./deployment";

/** Tells whether an address leads to the deployment's own storage, or to a host that it names for media. */
export const isOwnStorage = (address: string): boolean => leadsToStorage(deployment(), address);

/** Tells whether an address leads to any of the deployment's services. */
export const isOwnService = (address: string): boolean => leadsToService(deployment(), address);

/** Tells whether an address leads to a service of ours that does what a request with the user's cookies asks of it. */
export const actsForUser = (address: string): boolean => leadsToActingService(deployment(), address);

/** How an element of the page asks for what lies at an address: there in nobody's name. */
export function crossOriginFor(address: string): "anonymous" | undefined {
  return actsForUser(address) ? "anonymous" : undefined;
}

/** The place on the web to which an address leads, unless it is ours. To a page, "//host/file" is on another host, too. */
export function foreignPlace(address: string): URL | undefined {
  if (address.startsWith("data:")) return undefined; // to parse it would take as long as it is
  const page = globalThis.location?.href;
  const place = URL.canParse(address, page) ? new URL(address, page) : undefined;
  if (!place || !/^https?:$/.test(place.protocol) || place.origin === globalThis.location?.origin) {
    return undefined;
  }
  return isOwnStorage(place.href) ? undefined : place;
}

/** The same, where it lies in the user's own network. */
export function nearbyPlace(address: string): URL | undefined {
  const place = foreignPlace(address);
  return place && leadsNearby(deployment(), place.href) ? place : undefined;
}

/** The same places, as a content policy names them. */
export function ownSources(): readonly string[] {
  const domains = mediaDomains(deployment());
  return [...storageOrigins(deployment()), ...domains.flatMap((domain) => [domain, `*.${domain}`])];
}
