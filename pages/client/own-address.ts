import { deployment } from "./deployment";

/** Tells whether an address leads to the deployment's own services, or to a host that it names for media. */
export function isOwnAddress(address: string): boolean {
  if (!URL.canParse(address)) return false;
  const { host, hostname } = new URL(address);
  const { endpoints, mediaHosts } = deployment();
  const services = [endpoints.DEV, endpoints.PROD].flatMap((table) => Object.values(table ?? {}) as string[]);
  return (
    services.some((service) => URL.canParse(service) && new URL(service).host === host) ||
    [...(mediaHosts?.images ?? []), ...(mediaHosts?.videos ?? [])].some((domain) =>
      isWithinDomain(hostname, domain),
    )
  );
}

export function isWithinDomain(hostname: string, domain: string): boolean {
  return hostname === domain || hostname.endsWith(`.${domain}`);
}
