import { CachedLoader } from "#/base/cached-loader";
import {
  booleanOf,
  either,
  entriesReader,
  firstOf,
  listReader,
  needed,
  oneOf,
  otherwise,
  type Read,
  recordReader,
  textOf,
} from "#/base/read-fields";
import { wholeOf } from "#/base/saved-media/transfer";
import { backendEndpoints } from "#/pages/client/endpoints";
import { encodePackageName, packageNameOf, packageTitleOf } from "#/pages/client/package-name";
import { publishedIconOf } from "#/pages/client/published-icons";
import { fetchSuccess, parseAnswer, readAnswer, withoutQuery } from "#/pages/client/request";
import { makeBlockResourceName, makePackageId, parsePackageId } from "../../model/identifiers";
import {
  groupedInputDefs,
  groupedOutputDefs,
  inputDef,
  outputDef,
} from "../../model/manifest/handle-formats";
import type { BlockInfo } from "../../model/package/shared-block";
import { mostBlocks } from "../package-list-item";
import { offeredInput, offeredInputs } from "./offered-input";

const readInput = (value: unknown) => {
  const def = inputDef.read(value);
  return def && offeredInput(def);
};

/** Ten times what large blocks have: the designer makes something of each. */
const mostHandles = 2000;

/** All of them or none: what a form doesn't know of, the cloud fills in as the package says. */
const readInputs = needed((value: unknown) => {
  const defs = groupedInputDefs.read(value ?? []);
  return defs && defs.length <= mostHandles ? offeredInputs(defs) : undefined;
});

const readBlock = recordReader({
  type: otherwise(oneOf("task", "subflow"), "task"),
  blockName: needed(textOf),
  title: packageTitleOf,
  description: textOf,
  icon: publishedIconOf,
  inputHandleDefs: readInputs,
  outputHandleDefs: firstOf(mostHandles, groupedOutputDefs.read),
  /** Whether nodes may add inputs of their own, or what these look like. */
  additionalInputs: either(booleanOf, readInput),
  additionalInputDefs: firstOf(mostHandles, listReader(readInput)),
  additionalOutputs: either(booleanOf, outputDef.read),
  additionalOutputDefs: firstOf(mostHandles, listReader(outputDef.read)),
  /** What runs a task block. */
  executorName: textOf,
  /** Of a subflow. One of the type "slot_node" stands for what users of the block fill in. */
  nodes: listReader(
    recordReader({ type: textOf, nodeId: needed(textOf), title: packageTitleOf, description: textOf }),
  ),
});

/** A package as the registry describes it in one language. */
type PackageInfo = Read<typeof readPackageInfo>;
const readPackageInfo = recordReader({
  packageName: needed(packageNameOf),
  packageVersion: needed(textOf),
  title: packageTitleOf,
  description: textOf,
  icon: publishedIconOf,
  repositoryUrl: textOf,
  readmeUrl: textOf,
  /** In the language that was asked for. */
  readmeLocalizedUrl: textOf,
  blocks: needed(firstOf(mostBlocks, entriesReader(readBlock).needed)),
});

type RegistryBlockInfo = PackageInfo["blocks"][number] & BlockInfo;

/** A package of the registry in one language, with the names under which the designers know it and its blocks. */
export interface RegistryPackageInfo extends Omit<PackageInfo, "blocks"> {
  readonly packageId: string;
  readonly blocks: readonly RegistryBlockInfo[];
}

interface KnownInfo {
  readonly info: RegistryPackageInfo;
  readonly etag: string | null;
}

/** How the newest version stands in an address. */
const latest = "/latest?";
const latestFreshMs = 600_000;
const versionFreshMs = 3_600_000;

/** What the registry tells of packages. After a while it is asked whether that still holds. */
export class RegistryPackageInfoCache {
  /** By the address below the registry's. */
  readonly #known = new CachedLoader<string, KnownInfo>((address, stale) => this.#fetch(address, stale), {
    capacity: 100,
    freshMs: (address) => (address.includes(latest) ? latestFreshMs : versionFreshMs),
  });

  /**
   * Nothing for a package that the registry doesn't know. While it can't be reached, what it said last holds; fails where it
   * has said nothing.
   */
  async getPackageInfo(
    name: string,
    version = "latest",
    language = "en",
  ): Promise<RegistryPackageInfo | undefined> {
    const address = addressOf(name, version, language);
    try {
      return (await this.#known.get(address)).info;
    } catch (error) {
      if (String(error).includes("NOT_FOUND")) return undefined;
      console.error("Failed to fetch registry package info", error);
      const known = this.#known.peek(address);
      if (!known) throw error;
      return known.info;
    }
  }

  async getBlockInfoByPackageId(
    packageId: string,
    blockName: string,
    language?: string,
  ): Promise<BlockInfo | undefined> {
    const { packageName, packageVersion } = parsePackageId(packageId);
    const info = await this.getPackageInfo(packageName, packageVersion, language);
    return info?.blocks.find((block) => block.blockName === blockName);
  }

  async #fetch(address: string, stale: KnownInfo | undefined): Promise<KnownInfo> {
    const known = await fetchInfo(address, stale);
    const { packageVersion } = known.info;
    if (address.includes(latest)) this.#known.set(address.replace(latest, `/${packageVersion}?`), known);
    return known;
  }
}

export const registryPackageInfoCache = new RegistryPackageInfoCache();

function addressOf(name: string, version: string, language: string): string {
  return `${encodePackageName(name)}/${encodePackageName(version)}?lang=${encodeURIComponent(language)}`;
}

/** A hundred times what large packages tell, in bytes. To read more would hold up the window. */
const longestInfo = 2_000_000;

async function fetchInfo(address: string, stale: KnownInfo | undefined): Promise<KnownInfo> {
  const url = `${backendEndpoints.registryURL}/-/zavik/package-info/${address}`;
  const response = await fetchSuccess(url, { headers: stale?.etag ? { "If-None-Match": stale.etag } : {} });
  if (response.status === 304 && stale) return stale;
  const text = await (await wholeOf(response, longestInfo)).text();
  const answer = parseAnswer({ text, status: response.status });
  const info = withNames(readAnswer(answer, readPackageInfo, withoutQuery(url)));
  return { info, etag: response.headers.get("ETag") };
}

function withNames(info: PackageInfo): RegistryPackageInfo {
  const { packageName, packageVersion } = info;
  const packageId = makePackageId(packageName, packageVersion);
  const blocks = info.blocks.map((block) => ({
    ...block,
    packageId,
    packageName,
    packageVersion,
    blockResourceName: makeBlockResourceName(packageName, block.blockName),
  }));
  return { ...info, packageId, blocks };
}
