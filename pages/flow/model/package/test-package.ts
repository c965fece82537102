/*
 * Keeps a package in memory, so that tests can open it without a disk. `createTestFiles` answers
 * each read and listing from the map as it is at that moment, and `openTestPackage` gives these
 * files to a `PackageMeta` and waits for its content before handing both back.
 */
import { cell } from "#/base/cell";
import { posixPath } from "#/base/posix-path";
import { type ReadableMap, ReactiveMap } from "#/base/reactive-map";
import type { PackageFiles } from "../package-files";
import { PackageMeta } from "./package-meta";

/** Files below "/app", each under its path from there, in a map that tests may change. */
export function createTestFiles(texts: Readonly<Record<string, string>>) {
  const files = new Map(Object.entries(texts).map(([path, text]) => [posixPath.join("/app", path), text]));
  const packageFiles: PackageFiles = {
    readFile: (path) => Promise.resolve(files.get(path)),
    readLayouts: () =>
      Promise.resolve([...files].filter(([path]) => path.endsWith(".ui.zv.json")).map(([, text]) => text)),
    // The name is the folder below `directory`: in "/app/tasks", the path
    // "/app/tasks/a/task.zv.yaml" gives "a". The added slash keeps out a neighbour such as
    // "/app/tasks2".
    listManifests: (directory, type) =>
      Promise.resolve(
        [...files]
          .filter(([path]) => path.startsWith(`${directory}/`) && path.endsWith(`/${type}.zv.yaml`))
          .map(([path, text]) => ({ name: posixPath.dirname(path).slice(directory.length + 1), path, text })),
      ),
  };
  return { files, packageFiles, language$: cell("en") };
}

/** Opens the package in "/app", as the one that the user works on. */
export async function openTestPackage(
  texts: Readonly<Record<string, string>>,
  packagesById: ReadableMap<string, PackageMeta> = new ReactiveMap(),
  testFiles = createTestFiles(texts),
) {
  const path = "/app/package.zv.yaml";
  // A package without a manifest opens with empty text. Where `testFiles` is passed in, `texts`
  // goes unused.
  const source = { path, text: testFiles.files.get(path) ?? "", packageName: "self" };
  const { packageFiles, language$ } = testFiles;
  const packageMeta = new PackageMeta(source, { files: packageFiles, language$, packagesById });
  await packageMeta.refreshContent();
  return { packageMeta, ...testFiles };
}
