import { LruMap } from "#/base/lru-map";
import type { PackageRow } from "#/contracts/search";
import { fetchPackageRows } from "#/pages/flow/workspace/package-search";

interface CachedInfo {
  readonly info: PackageRow;
  readonly readAt: number;
}

const freshMs = 3_600_000;
const capacity = 1000;

/** What the registry tells of packages, asked for once an hour at most. */
export class CloudPackageInfoStore {
  readonly #fetchPackages: typeof fetchPackageRows;
  readonly #now: () => number;
  readonly #cached = new LruMap<string, CachedInfo>(capacity);

  constructor(fetchPackages = fetchPackageRows, now: () => number = Date.now) {
    this.#fetchPackages = fetchPackages;
    this.#now = now;
  }

  /** One answer for each name; nothing for a package that the registry doesn't know. */
  async getPackagesInfo(
    names: readonly string[],
    language?: string,
  ): Promise<readonly (PackageRow | undefined)[]> {
    const cachedOf = (name: string) => {
      const cached = this.#cached.get(keyOf(name, language));
      return cached && this.#now() - cached.readAt <= freshMs ? cached.info : undefined;
    };
    const missing = names.filter((name) => !cachedOf(name));
    const found = missing.length > 0 ? await this.#fetchPackages(missing, { language }) : [];
    for (const info of found) this.#cached.set(keyOf(info.name, language), { info, readAt: this.#now() });
    return names.map(cachedOf);
  }
}

function keyOf(name: string, language = "en"): string {
  return `${name}::${language}`;
}
