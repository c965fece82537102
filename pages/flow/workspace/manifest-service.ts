import { batch, type Readable } from "#/base/cell";
import type { Disposable } from "#/base/lifetime";
import { type ReadableMap, ReactiveMap } from "#/base/reactive-map";
import { makePackageId, parsePackageId } from "../model/identifiers";
import type { ListedManifest, PackageFiles } from "../model/package-files";
import { PackageMeta, type PackageStoreKind } from "../model/package/package-meta";
import { preferNewerPackage } from "./prefer-newer-package";

interface ManifestServiceOptions {
  readonly files: PackageFiles;
  readonly language$: Readable<string>;
  /** The folders in which packages lie, each in one of its own. */
  readonly directories: Readonly<Record<PackageStoreKind, string>>;
}

/** The packages that the open one may use. Each is loaded with the blocks that it offers. */
export class ManifestService implements Disposable {
  readonly packagesById: ReadableMap<string, PackageMeta>;
  /** The newest of each name. */
  readonly latestVersions: ReadableMap<string, PackageMeta>;

  /** By the paths of their manifests. */
  readonly #stores = { registry: packageMap(), local: packageMap() };
  readonly #byId = new ReactiveMap<string, PackageMeta>();
  readonly #latest = new ReactiveMap<string, PackageMeta>();
  readonly #options: ManifestServiceOptions;
  readonly #refreshes = { local: 0, registry: 0 };

  constructor(options: ManifestServiceOptions) {
    this.#options = options;
    this.packagesById = this.#byId;
    this.latestVersions = this.#latest;
  }

  /** One store that can't be read keeps its packages, and stops no other. */
  async refreshAll(): Promise<void> {
    await Promise.all([this.refreshStore("local"), this.refreshStore("registry")]);
  }

  /** Brings the packages of one store in line with its files; of several refreshes only the newest counts. */
  async refreshStore(store: PackageStoreKind): Promise<void> {
    const refresh = ++this.#refreshes[store];
    try {
      const listed = await this.#options.files.listManifests(this.#options.directories[store], "package");
      const packages = await Promise.all(listed.map((entry) => this.#open(entry, store)));
      if (refresh === this.#refreshes[store]) {
        this.#stores[store].replace(packages.map((installed) => [installed.packagePath, installed]));
        this.#index();
      } else {
        const present = new Set(this.#stores[store].$.peek().values());
        for (const late of packages) if (!present.has(late)) late.dispose();
      }
    } catch (error) {
      console.error(`[ManifestService] the ${store} packages could not be read`, error);
    }
  }

  dispose(): void {
    for (const store of Object.values(this.#stores)) store.dispose();
  }

  async #open({ name, path, text }: ListedManifest, store: PackageStoreKind): Promise<PackageMeta> {
    const { files, language$ } = this.#options;
    const { packageName } = parsePackageId(name);
    const known = this.#stores[store].peek(path);
    known?.manifest.expectText()(text);
    // One in another version is another package, though it lies in the same folder.
    const opened =
      known && known.packageId === makePackageId(packageName, known.$.version.peek())
        ? known
        : new PackageMeta({ path, text, packageName, store }, { files, language$, packagesById: this.#byId });
    // Texts and blocks may have come in another language.
    const parts = [opened.refresh(), opened.taskBlocks.refreshAll(), opened.subflowBlocks.refreshAll()];
    for (const part of await Promise.allSettled(parts)) {
      if (part.status === "rejected") console.error(`[ManifestService] ${name} is not whole`, part.reason);
    }
    return opened;
  }

  /** A package that lies in both stores counts as the local one. */
  #index(): void {
    const all = Object.values(this.#stores).flatMap((store) => [...store.$.peek().values()]);
    const latest = new Map<string, PackageMeta>();
    for (const installed of all) {
      latest.set(installed.packageName, newerOf(installed, latest.get(installed.packageName)));
    }
    batch(() => {
      this.#byId.replace(all.map((installed) => [installed.packageId, installed]));
      this.#latest.replace(latest);
    });
  }
}

function packageMap(): ReactiveMap<string, PackageMeta> {
  return new ReactiveMap([], { onRemoved: (removed) => removed.dispose() });
}

function newerOf(candidate: PackageMeta, current: PackageMeta | undefined): PackageMeta {
  const versionOf = (installed: PackageMeta) => ({
    packageVersion: installed.$.version.peek(),
    packageStore: installed.packageStore,
    installed,
  });
  return preferNewerPackage(versionOf(candidate), current && versionOf(current)).installed;
}
