import { isNearby } from "#/base/nearby-host";
import type { DeploymentSettings } from "./deployment";

type Settings = Pick<DeploymentSettings, "endpoints" | "mediaHosts">;

/** Tells whether an address leads to the deployment's own storage, or to a host that it names for media. */
export function leadsToStorage(settings: Settings, address: string): boolean {
  if (!URL.canParse(address)) return false;
  const { origin, hostname } = new URL(address);
  return (
    storageOrigins(settings).includes(origin) ||
    mediaDomains(settings).some((domain) => isWithinDomain(hostname, domain))
  );
}

/** Tells whether an address leads to any of the deployment's services. */
export function leadsToService({ endpoints: { DEV, PROD } }: Settings, address: string): boolean {
  const services = [DEV, PROD].flatMap((table) => Object.values(table ?? {}) as string[]);
  const addresses = services.map((service) =>
    // Some are told by their hosts alone. One of these hands on what it is asked to any other.
    service.includes("://") ? service.replace(/^ws/, "http") : `https://${service}`,
  );
  return originsOf(addresses).includes(new URL(address).origin);
}

/**
 * Tells whether an address leads to a service that does what a request with the user's cookies asks of it. The request for
 * a picture has these.
 */
export function leadsToActingService(settings: Settings, address: string): boolean {
  return isOnWeb(address) && leadsToService(settings, address) && !leadsToStorage(settings, address);
}

/**
 * Tells whether an address leads to a stranger on this machine or in the network around it. Routers and the like do what they
 * are asked there. Our own services may lie there, too.
 */
export function leadsNearby(settings: Settings, address: string): boolean {
  if (!isOnWeb(address) || !isNearby(new URL(address))) return false;
  const others = originsOf(Object.values(settings).filter((value) => typeof value === "string"));
  return (
    !leadsToService(settings, address) &&
    !leadsToStorage(settings, address) &&
    !others.includes(new URL(address).origin)
  );
}

/** However long it is, and whatever its host looks like: what follows a "#" never reaches a server that takes no more. */
function isOnWeb(address: string): boolean {
  if (address.startsWith("data:")) return false; // to parse it would take as long as it is
  return URL.canParse(address) && /^https?:$/.test(new URL(address).protocol);
}

export function storageOrigins({ endpoints: { DEV, PROD } }: Settings): readonly string[] {
  return originsOf(
    [DEV, PROD].flatMap((table) => [table?.cloudStoragePublicDomain, table?.packageAssetsURL]),
  );
}

export function mediaDomains({ mediaHosts }: Settings): readonly string[] {
  const { images = [], videos = [] } = mediaHosts ?? {};
  return [...images, ...videos];
}

export function isWithinDomain(hostname: string, domain: string): boolean {
  return hostname === domain || hostname.endsWith(`.${domain}`);
}

function originsOf(addresses: readonly (string | undefined)[]): readonly string[] {
  return addresses.flatMap((address) => (address && URL.canParse(address) ? new URL(address).origin : []));
}
