import { isWebAddress } from "#/base/web-address";
import { deployment } from "./deployment";

/** Tells whether an address leads to the deployment's own storage, or to a host that it names for media. */
export function isOwnAddress(address: string): boolean {
  if (!URL.canParse(address)) return false;
  const { origin, hostname } = new URL(address);
  return (
    storageOrigins().includes(origin) || mediaDomains().some((domain) => isWithinDomain(hostname, domain))
  );
}

/** Tells whether an address leads to any of the deployment's services. */
export function isOwnService(address: string): boolean {
  const { DEV, PROD } = deployment().endpoints;
  const services = [DEV, PROD].flatMap((table) => Object.values(table ?? {}) as string[]);
  const addresses = services.map((service) =>
    // Some are told by their hosts alone. One of these hands on what it is asked to any other.
    service.includes("://") ? service.replace(/^ws/, "http") : `https://${service}`,
  );
  return originsOf(addresses).includes(new URL(address).origin);
}

/** Tells whether an address leads to a service of ours that does what a request with the user's cookies asks of it. */
export function actsForUser(address: string): boolean {
  return isWebAddress(address) && isOwnService(address) && !isOwnAddress(address);
}

/** How an element of the page asks for what lies at an address: there in nobody's name. */
export function crossOriginFor(address: string): "anonymous" | undefined {
  return actsForUser(address) ? "anonymous" : undefined;
}

/** The place on the web to which an address leads, unless it is ours. To a page, "//host/file" is on another host, too. */
export function foreignPlace(address: string): URL | undefined {
  const page = globalThis.location?.href;
  const place = URL.canParse(address, page) ? new URL(address, page) : undefined;
  if (!place || !/^https?:$/.test(place.protocol) || place.origin === globalThis.location?.origin) {
    return undefined;
  }
  return isOwnAddress(place.href) ? undefined : place;
}

export function isWithinDomain(hostname: string, domain: string): boolean {
  return hostname === domain || hostname.endsWith(`.${domain}`);
}

/** The same places, as a content policy names them. */
export function ownSources(): readonly string[] {
  return [...storageOrigins(), ...mediaDomains().flatMap((domain) => [domain, `*.${domain}`])];
}

/** The other services do what a request with the user's cookies asks of them, and the request for a picture has these. */
function storageOrigins(): readonly string[] {
  const { DEV, PROD } = deployment().endpoints;
  return originsOf(
    [DEV, PROD].flatMap((table) => [table?.cloudStoragePublicDomain, table?.packageAssetsURL]),
  );
}

function originsOf(addresses: readonly (string | undefined)[]): readonly string[] {
  return addresses.flatMap((address) => (address && URL.canParse(address) ? new URL(address).origin : []));
}

function mediaDomains(): readonly string[] {
  const { images = [], videos = [] } = deployment().mediaHosts ?? {};
  return [...images, ...videos];
}
