import { backendEndpoints } from "./endpoints";

/** Where the user's connection to an outside service is managed. */
export function connectionUrl(provider: string): string {
  const url = new URL("/app-connections", backendEndpoints.consoleURL);
  url.searchParams.set("provider", provider);
  return url.href;
}
