import { either, entriesReader, numberOf, type Read, recordReader, textOf } from "#/base/read-fields";
import { backendEndpoints } from "#/pages/client/endpoints";
import { fetchJson } from "#/pages/client/request";
import {
  normalizePackageSearchResults,
  type PackageListItem,
  type PackageRow,
  readPackageRow,
} from "./package-list-item";

type PackagePage = Read<typeof readPage>;
const readPage = recordReader({
  data: entriesReader(readPackageRow),
  /** Where the next page begins; absent on the last one. */
  next: either(textOf, numberOf),
});

/** Where another page of a search begins. */
export type PackageCursor = NonNullable<PackagePage["next"]>;

interface SearchOptions {
  readonly language?: string;
  /** What the page before has answered as `next`. */
  readonly next?: PackageCursor | undefined;
  readonly signal?: AbortSignal;
}

interface FoundPackages {
  readonly items: readonly PackageListItem[];
  readonly next: PackageCursor | undefined;
}

/** Finds packages in the whole registry. */
export function searchRegistryPackages(text: string, options: SearchOptions = {}): Promise<FoundPackages> {
  return findPackages("", { q: text, ...(text && { sort: "relevance" }) }, options);
}

type Scopes = "maintaining" | "starred" | "maintaining,starred";

/** Finds packages among those that the user has written, has starred, or both. */
export function searchScopedPackages(
  scopes: Scopes,
  text: string,
  options: SearchOptions = {},
): Promise<FoundPackages> {
  return findPackages("/-/scope", { scopes, q: text }, options);
}

async function findPackages(
  path: string,
  query: Readonly<Record<string, string>>,
  { language, next, signal }: SearchOptions,
): Promise<FoundPackages> {
  const page = await request(path, { ...query, lang: language, next }, signal);
  return { items: await normalizePackageSearchResults(page.data), next: page.next || undefined };
}

/** What the registry tells of these packages; it leaves out those that it doesn't know. */
export async function fetchPackageRows(
  names: readonly string[],
  { language, signal }: Omit<SearchOptions, "next"> = {},
): Promise<readonly PackageRow[]> {
  if (names.length === 0) return [];
  const query = { names: names.join(","), lang: language };
  return (await request("/-/batch", query, signal)).data;
}

function request(
  path: string,
  query: Readonly<Record<string, string | number | undefined>>,
  signal: AbortSignal | undefined,
): Promise<PackagePage> {
  const url = new URL(`${backendEndpoints.searchURL}/v1/packages${path}`);
  for (const [key, value] of Object.entries(query)) {
    if (value !== undefined) url.searchParams.set(key, String(value));
  }
  return fetchJson(url, readPage, { signal, tries: 1 });
}
