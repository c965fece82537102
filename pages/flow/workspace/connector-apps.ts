/*
 * Asks the connector service about several providers in one request, each as a repeated `service`
 * parameter, with a single try. An empty list sends nothing, and a reply without success gives
 * undefined; a failed request rejects.
 */
import { booleanOf, recordOf, recordReader } from "#/base/read-fields";
import { fetchJson } from "#/pages/client/request";

const readApps = recordReader({ success: booleanOf, data: recordOf });

/** What the connector service tells of the apps of these providers, by provider. */
export async function fetchAppsByService(
  baseURL: string,
  providers: readonly string[],
): Promise<Readonly<Record<string, unknown>> | undefined> {
  if (providers.length === 0) return undefined;
  const url = new URL("/v1/apps/batch", baseURL);
  for (const provider of providers) url.searchParams.append("service", provider);
  const { success, data } = await fetchJson(url, readApps, { tries: 1 });
  return success ? data : undefined;
}
