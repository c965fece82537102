import { cell } from "#/base/cell";
import { posixPath } from "#/base/posix-path";
import { ReactiveMap } from "#/base/reactive-map";
import { parseManifestPath } from "../identifiers";
import type { PackageFiles } from "../package-files";
import { PackageMeta, type PackageSource } from "./package-meta";

/** Serves texts by their paths from a map that tests may change. */
function filesOf(texts: Map<string, string>): PackageFiles {
  return {
    readFile: (path) => Promise.resolve(texts.get(path)),
    readLayouts: () =>
      Promise.resolve([...texts].filter(([path]) => path.endsWith(".ui.zv.json")).map(([, text]) => text)),
    listManifests: (directory, type) =>
      Promise.resolve(
        [...texts]
          .filter(([path]) => path.startsWith(`${directory}/`) && path.endsWith(`/${type}.zv.yaml`))
          .map(([path, text]) => ({ name: parseManifestPath(path)?.name ?? "", path, text })),
      ),
  };
}

/** Opens a package whose files lie under "/app", each under its path from there. */
export async function openTestPackage(
  texts: Readonly<Record<string, string>>,
  source: Partial<PackageSource> = {},
) {
  const files = new Map(Object.entries(texts).map(([path, text]) => [posixPath.join("/app", path), text]));
  const language$ = cell("en");
  const packagesById = new ReactiveMap<string, PackageMeta>();
  const path = "/app/package.zv.yaml";
  const context = { files: filesOf(files), language$, packagesById };
  const packageMeta = new PackageMeta(
    { path, text: files.get(path) ?? "", packageName: "self", ...source },
    context,
  );
  await packageMeta.refreshContent();
  return { packageMeta, files, language$, packagesById };
}
