import { authorizedFetch, fetchJson } from "#/pages/client/authorized-fetch";
import { backendEndpoints } from "#/pages/client/endpoints";

/** The names of the packages that the user has starred: the first hundred. @public */
export async function fetchStarredPackages(signal?: AbortSignal): Promise<readonly string[]> {
  const url = `${backendEndpoints.consoleServerURL}/api/packages/user/starred?limit=100`;
  const answer = await fetchJson<{ readonly data: { readonly data: readonly string[] } }>(url, { signal });
  return answer.data.data;
}

/** @public */
export const starPackage = (packageName: string): Promise<void> =>
  post("star", packageName, "Starring package failed");

/** @public */
export const unstarPackage = (packageName: string): Promise<void> =>
  post("removeStar", packageName, "Remove starring package failed");

async function post(action: string, packageName: string, failure: string): Promise<void> {
  const response = await authorizedFetch(`${backendEndpoints.consoleServerURL}/api/packages/${action}`, {
    method: "POST",
    body: JSON.stringify({ packageName }),
  });
  if (response.ok) return;
  const text = await response.text().catch(() => response.statusText);
  throw new Error(`${failure} with status ${response.status}: ${text}`);
}
