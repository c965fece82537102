import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { joinUrlPath } from "#/base/url-path";
import type { PackageRow } from "#/contracts/search";
import { backendEndpoints } from "#/pages/client/endpoints";
import { encodePackageName } from "#/pages/client/package-name";
import type { UserSummary } from "#/pages/client/records/user";
import { fetchUserSummaries } from "#/pages/client/user-summaries";

interface Maintainer {
  readonly id: string;
  readonly name: string;
  readonly url: string;
}

/** A package as lists show it. */
export interface PackageListItem extends Omit<PackageRow, "maintainerIds" | "extra" | "blocks"> {
  readonly repositoryUrl?: string;
  readonly maintainers: readonly Maintainer[];
  /** The systems on which it runs. */
  readonly platform?: unknown;
  readonly blocks: readonly (Omit<PackageRow["blocks"][number], "icon"> & { readonly icon?: string })[];
  /** The first of the maintainers, if they are known. */
  readonly owner?: UserSummary;
}

/** Makes items of the search service's rows. */
export async function normalizePackageSearchResults(
  rows: readonly PackageRow[],
  fetchOwners = fetchUserSummaries,
): Promise<PackageListItem[]> {
  const items = rows.map(toItem);
  const owners = await fetchOwners(items.flatMap(({ maintainers }) => maintainers[0]?.id ?? []));
  return items.map((item) => ({ ...item, owner: owners[item.maintainers[0]?.id ?? ""] }));
}

function toItem({ maintainerIds, extra, ...row }: PackageRow): PackageListItem {
  const maintainers = parseField(extra.maintainers) as readonly Maintainer[] | undefined;
  const moreOfBlocks = parseField(extra.blocks);
  const path = `packages/${encodePackageName(row.name)}/${row.version}/files/package`;
  const assetsURL = joinUrlPath(backendEndpoints.packageAssetsURL, path);
  return {
    ...row,
    repositoryUrl: extra.repositoryUrl,
    maintainers: maintainers ?? maintainerIds.map((id) => ({ id, name: id.slice(0, 8), url: "" })),
    platform: parseField(extra.platform),
    blocks: row.blocks.map((block) => {
      const more = isRecord(moreOfBlocks) && Object.hasOwn(moreOfBlocks, block.name) ? moreOfBlocks : {};
      const whole = { ...block, ...(more[block.name] as Partial<typeof block> | undefined) };
      return { ...whole, icon: fixRegistryIcon(whole.icon, assetsURL) };
    }),
  };
}

const parseField = (json: string | undefined): unknown => (json ? tryParseJson(json) : undefined);

/** Packages may have been published with an icon that only their author's machine has, or with half the name of one. */
function fixRegistryIcon(icon: string, assetsURL: string): string | undefined {
  const [, localPath] = /http:\/\/localhost:.*?zavik-workspace(.*)/s.exec(icon) ?? [];
  const address = localPath === undefined ? icon : joinUrlPath(assetsURL, localPath);
  return /^:[^:]*:$/.test(address) ? undefined : address;
}
