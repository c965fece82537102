import type { DeploymentSettings } from "./deployment";

/**
 * The content policy of a file of the pages. Whoever serves them sends it as a header.
 *
 * Page code never builds code from text. What has to, as a validator compiled from a JSON schema does, runs in a worker:
 * a worker has no document, no storage and no way to the host, and this one no network either. The one that reads pictures
 * has a network, and builds nothing. Documents from outside run in the one under "/frames/", which belongs to no origin.
 */
export function contentPolicy(settings: DeploymentSettings, path: string): string {
  const services = ["https:", "wss:", ...plainHosts(settings)].join(" ");
  if (path.startsWith("/workers/foreign-picture."))
    return `default-src 'none'; script-src 'self'; connect-src ${services}`;
  if (path.startsWith("/workers/")) return "default-src 'none'; script-src 'self' 'unsafe-eval'";
  if (path.startsWith("/frames/")) {
    return [
      "sandbox allow-scripts allow-forms",
      // What of this a document may reach, the page tells when it hands it over: nothing, as a rule.
      `default-src 'self' 'unsafe-inline' 'unsafe-eval' data: blob: ${services}`,
      "frame-src 'none'",
      "base-uri 'none'",
      "form-action 'none'",
      "frame-ancestors 'self'",
    ].join("; ");
  }
  return [
    "default-src 'none'",
    "script-src 'self'",
    "style-src 'self' 'unsafe-inline'",
    "font-src 'self' data:",
    `img-src 'self' data: blob: ${services}`,
    `media-src 'self' data: blob: ${services}`,
    `connect-src 'self' data: blob: ${services}`,
    `frame-src 'self' ${services}`,
    "worker-src 'self' blob:",
    "manifest-src 'self'",
    "base-uri 'none'",
    "form-action 'none'",
    "frame-ancestors 'none'",
  ].join("; ");
}

/** The hosts that the settings name without encryption, each with all its ports: those of a cloud on this machine. */
function plainHosts(settings: DeploymentSettings): string[] {
  const hosts = new Set<string>();
  JSON.stringify(settings, (_key, value: unknown) => {
    const url = typeof value === "string" && /^(http|ws):/.test(value) ? new URL(value) : undefined;
    if (url) hosts.add(`${url.protocol}//${url.hostname}:*`);
    return value;
  });
  // Object storage signs no links for an address in numbers, and gives each bucket a name of its own.
  if (hosts.has("http://127.0.0.1:*")) hosts.add("http://localhost:*").add("http://*.localhost:*");
  return [...hosts];
}
