/*
 * Reads and changes the user's starred packages on the console server. Nothing is kept here, so
 * after starring or unstarring a package, a caller who wants the new list has to fetch it again.
 */
import { entriesReader, needed, recordReader, textOf } from "#/base/read-fields";
import { backendEndpoints } from "#/pages/client/endpoints";
import { fetchDone, fetchJson } from "#/pages/client/request";
import { RequestError } from "#/pages/client/request-error";

/**
 * The list lies two levels deep, as { data: { data: [...] } }, and both levels are required.
 */
const readStarred = recordReader({ data: needed(recordReader({ data: entriesReader(textOf) })) });

/** The names of the packages that the user has starred: the first hundred. */
export async function fetchStarredPackages(signal?: AbortSignal): Promise<readonly string[]> {
  const url = `${backendEndpoints.consoleServerURL}/api/packages/user/starred?limit=100`;
  const answer = await fetchJson(url, readStarred, { signal, tries: 1 });
  return answer.data.data;
}

export const starPackage = (packageName: string): Promise<void> =>
  post("star", packageName, "Starring package failed");

export const unstarPackage = (packageName: string): Promise<void> =>
  post("removeStar", packageName, "Remove starring package failed");

async function post(action: string, packageName: string, failure: string): Promise<void> {
  await fetchDone(`${backendEndpoints.consoleServerURL}/api/packages/${action}`, {
    method: "POST",
    body: JSON.stringify({ packageName }),
    // A refused request reads like "Starring package failed with status 404: ..." with the
    // server's text at the end; the status is also passed on by itself.
    toError: ({ status, text }) => new RequestError(`${failure} with status ${status}: ${text}`, status),
  });
}
