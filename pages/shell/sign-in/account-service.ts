import { deployment } from "#/pages/client/deployment";
import { isDesktopApp } from "#/pages/client/desktop";
import { backendEndpoints } from "#/pages/client/endpoints";
import { flushPage } from "#/pages/client/flush-with-page";
import { fetchSuccess } from "#/pages/client/request";
import { RequestError } from "#/pages/client/request-error";

/** Exchanges the id with which a browser comes back for the session's cookies. */
export function exchangeAuthID(authID: string): Promise<void> {
  return post("/v1/auth/auth_id", { authID }, "Signin");
}

export async function logoutFromServer(signal?: AbortSignal): Promise<void> {
  await flushPage();
  // The address of the desktop application's pages means nothing to the service.
  const host = isDesktopApp ? new URL(deployment().webAppURL).host : location.host;
  await post("/v1/auth/logout", { host }, "Logout", signal);
}

async function post(path: string, body: unknown, action: string, signal?: AbortSignal): Promise<void> {
  await fetchSuccess(backendEndpoints.apiURL + path, {
    method: "POST",
    body: JSON.stringify(body),
    signal,
    toError: ({ status }) => new RequestError(`${action} failed with status ${status}`, status),
  });
}
