import { type Readable, derive } from "#/base/cell";
import { sameItems } from "#/base/equality";
import { makePackageId, SELF_PACKAGE_NAME } from "../model/identifiers";
import type { PackageMeta } from "../model/package/package-meta";
import type { ManifestService } from "./manifest-service";

type Versions = Readonly<Record<string, string>>;

/** Adds a package that the open one begins to use, in the given version or the newest installed. One it has stays. */
export function addDependency(
  packageMeta: PackageMeta,
  installed: ManifestService,
  name: string,
  version = installed.latestVersions.peek(name)?.$.version.peek(),
): void {
  if (name !== SELF_PACKAGE_NAME && version) addDependencies(packageMeta, { [name]: version });
}

/** The same for several at once. */
export function addDependencies(packageMeta: PackageMeta, versions: Versions): void {
  const { dependencies } = packageMeta.manifest.$$;
  const present = dependencies.peek() ?? {};
  const missing = Object.entries(versions).filter(([name]) => !Object.hasOwn(present, name));
  if (missing.length > 0) dependencies.set({ ...present, ...Object.fromEntries(missing) });
}

/** What the open package may use: of each name the version that it names, or else the newest installed. */
export function availablePackages$(
  packageMeta: PackageMeta,
  { packagesById, latestVersions }: ManifestService,
): Readable<ReadonlyMap<string, PackageMeta>> {
  return derive(
    () => {
      const pinned = packageMeta.manifest.$.dependencies.value ?? {};
      const packages = [...latestVersions].map(([name, latest]) => {
        const version = Object.hasOwn(pinned, name) ? pinned[name] : undefined;
        return [name, (version && packagesById.get(makePackageId(name, version))) || latest] as const;
      });
      return new Map(packages);
    },
    (a, b) => sameItems([...a.values()], [...b.values()]),
  );
}
