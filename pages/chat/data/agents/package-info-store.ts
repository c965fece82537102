import { isDefined } from "#/base/is-defined";
import { isRecent } from "#/base/is-recent";
import { LruMap } from "#/base/lru-map";
import {
  normalizePackageSearchResults,
  type PackageListItem,
  type PackageRow,
} from "#/pages/flow/workspace/package-list-item";
import { fetchPackageRows } from "#/pages/flow/workspace/package-search";

interface CachedInfo {
  readonly info: PackageRow;
  readonly readAt: number;
}

const freshMs = 3_600_000;
const capacity = 1000;

/** What the registry tells of packages, asked for once an hour at most. */
export class CloudPackageInfoStore {
  readonly #cached = new LruMap<string, CachedInfo>(capacity);

  /** With who has made them. Those that the registry doesn't know are left out. */
  async getPackagesInfo(names: readonly string[], language: string): Promise<readonly PackageListItem[]> {
    const keyOf = (name: string) => `${name}::${language}`;
    const cachedOf = (name: string) => {
      const cached = this.#cached.get(keyOf(name));
      return cached && isRecent(cached.readAt, freshMs) ? cached.info : undefined;
    };
    const missing = names.filter((name) => !cachedOf(name));
    for (const info of await fetchPackageRows(missing, { language })) {
      this.#cached.set(keyOf(info.name), { info, readAt: Date.now() });
    }
    return normalizePackageSearchResults(names.map(cachedOf).filter(isDefined));
  }
}
