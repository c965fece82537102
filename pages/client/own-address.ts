import { deployment } from "./deployment";

/** Tells whether an address leads to the deployment's own services, or to a host that it names for media. */
export function isOwnAddress(address: string): boolean {
  if (!URL.canParse(address)) return false;
  const { origin, hostname } = new URL(address);
  return (
    serviceOrigins().includes(origin) || mediaDomains().some((domain) => isWithinDomain(hostname, domain))
  );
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
  return [...serviceOrigins(), ...mediaDomains().flatMap((domain) => [domain, `*.${domain}`])];
}

/** Where services can be asked for files, those with a web socket too. */
function serviceOrigins(): readonly string[] {
  const { DEV, PROD } = deployment().endpoints;
  const services = [DEV, PROD].flatMap((table) => Object.values(table ?? {}) as string[]);
  return services
    .filter((service) => URL.canParse(service))
    .map((service) => new URL(service.replace(/^ws/, "http")).origin);
}

function mediaDomains(): readonly string[] {
  const { images = [], videos = [] } = deployment().mediaHosts ?? {};
  return [...images, ...videos];
}
