import { authorizedFetch } from "#/pages/client/authorized-fetch";
import { deployment } from "#/pages/client/deployment";
import { isDesktopApp } from "#/pages/client/desktop";
import { backendEndpoints } from "#/pages/client/endpoints";

/** Exchanges the id with which a browser comes back for the session's cookies. */
export async function exchangeAuthID(authID: string): Promise<void> {
  const response = await post("/v1/auth/auth_id", { authID });
  if (!response.ok) throw new Error(`Signin failed with status ${response.status}`);
}

export async function logoutFromServer(signal?: AbortSignal): Promise<void> {
  // The address of the desktop application's pages means nothing to the service.
  const host = isDesktopApp ? new URL(deployment().webAppURL).host : location.host;
  const response = await post("/v1/auth/logout", { host }, signal);
  if (!response.ok) throw new Error(`Logout failed with status ${response.status}`);
}

function post(path: string, body: unknown, signal: AbortSignal | null = null): Promise<Response> {
  return authorizedFetch(backendEndpoints.apiURL + path, {
    method: "POST",
    body: JSON.stringify(body),
    signal,
  });
}
