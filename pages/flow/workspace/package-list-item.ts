import { tryParseJson } from "#/base/json";
import {
  anythingOf,
  fieldsOf,
  firstOf,
  listReader,
  needed,
  numberOf,
  oneOf,
  otherwise,
  type Read,
  recordReader,
  textOf,
} from "#/base/read-fields";
import { joinUrlPath } from "#/base/url-path";
import { backendEndpoints } from "#/pages/client/endpoints";
import { encodePackageName, packageNameOf, packageTitleOf } from "#/pages/client/package-name";
import { publishedIconOf } from "#/pages/client/published-icons";
import { readUserSummary } from "#/pages/client/records/user";
import { fetchUserSummaries } from "#/pages/client/user-summaries";

const summary = {
  name: needed(packageNameOf),
  version: needed(textOf),
  displayName: otherwise(packageTitleOf, ""),
  description: otherwise(textOf, ""),
  icon: otherwise(publishedIconOf, ""),
  /** Absent as long as nobody has fetched it. */
  downloadCount: numberOf,
};

/** Ten times what large packages have. */
export const mostBlocks = 2000;

const blockType = oneOf("task", "subflow");
const block = {
  name: needed(textOf),
  type: otherwise(blockType, "task"),
  title: otherwise(packageTitleOf, ""),
  description: otherwise(textOf, ""),
  icon: publishedIconOf,
};
const readBlocks = otherwise(firstOf(mostBlocks, listReader(recordReader(block))), []);

/** What the search service tells of a package. */
export type PackageRow = Read<typeof readPackageRow>;
export const readPackageRow = recordReader({
  ...summary,
  maintainerIds: otherwise(listReader(textOf), []),
  blocks: readBlocks,
  /** Further fields, the structured ones as JSON text. */
  extra: otherwise(
    recordReader({ repositoryUrl: textOf, blocks: textOf, maintainers: textOf, platform: textOf }),
    {},
  ),
});

const readMaintainers = listReader(recordReader({ id: textOf, name: textOf }));

const readMoreOfBlock = recordReader({
  ...block,
  name: textOf,
  type: blockType,
  title: packageTitleOf,
  description: textOf,
});

/** A package as lists show it. */
export type PackageListItem = Read<typeof readPackageListItem>;
export const readPackageListItem = recordReader({
  ...summary,
  repositoryUrl: textOf,
  maintainers: otherwise(readMaintainers, []),
  /** The systems on which it runs. */
  platform: anythingOf,
  blocks: readBlocks,
  /** The first of the maintainers, if they are known. */
  owner: readUserSummary,
});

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
  // An author may write anybody's name there.
  const named = readMaintainers(parseField(extra.maintainers)) ?? [];
  const nameOf = (id: string) => named.find((other) => other.id === id)?.name ?? id.slice(0, 8);
  const moreOfBlocks = fieldsOf(parseField(extra.blocks));
  const path = `packages/${encodePackageName(row.name)}/${row.version}/files/package`;
  const assetsURL = joinUrlPath(backendEndpoints.packageAssetsURL, path);
  return {
    ...row,
    repositoryUrl: extra.repositoryUrl,
    maintainers: maintainerIds.length > 0 ? maintainerIds.map((id) => ({ id, name: nameOf(id) })) : named,
    platform: parseField(extra.platform),
    blocks: row.blocks.map((each) => {
      const more = Object.hasOwn(moreOfBlocks, each.name) ? moreOfBlocks[each.name] : undefined;
      const whole = { ...each, ...readMoreOfBlock(more) };
      return { ...whole, icon: fixRegistryIcon(whole.icon, assetsURL) };
    }),
  };
}

const parseField = (json: string | undefined): unknown =>
  json ? (tryParseJson(json) ?? undefined) : undefined;

/** Packages may have been published with an icon that only their author's machine has, or with half the name of one. */
function fixRegistryIcon(icon = "", assetsURL: string): string | undefined {
  const start = icon.indexOf("http://localhost:");
  const localPath = start < 0 ? undefined : /zavik-workspace(.*)/s.exec(icon.slice(start))?.[1];
  const address = localPath === undefined ? icon : joinUrlPath(assetsURL, localPath);
  return /^:[^:]*:$/.test(address) ? undefined : address;
}
