import { folderIndex } from "#/base/folder-index";
import { nameOrder } from "#/base/name-order";
import { oncePerObject } from "#/base/once-per-object";
import { isPathInside, posixPath } from "#/base/posix-path";
import type { ReadableMap } from "#/base/reactive-map";
import { workspacePath } from "#/pages/client/workspace-paths";
import { nameOfCopy } from "../../model/manifest-name";
import type { ListedManifest, ManifestType, PackageFiles } from "../../model/package-files";
import type { ProjectStore } from "../project/project-store";

/** All files that the open project sees: its own, which it may change, and those of the packages that it uses. */
export class WorkspaceFiles implements PackageFiles {
  readonly #project: ProjectStore;
  readonly #packages: ReadableMap<string, string>;

  /** The files of packages by their paths. */
  constructor(project: ProjectStore, packages: ReadableMap<string, string>) {
    this.#project = project;
    this.#packages = packages;
  }

  /** Also what has been changed a moment ago. */
  read(path: string): string | undefined {
    return isOwn(path) ? this.#project.read(path) : this.#packages.peek(path);
  }

  /** The same without what is still being written, for who draws a view: that changes nothing, and begins no save. */
  peek(path: string): string | undefined {
    return this.#known(path).peek(path);
  }

  /** The names of the files and folders in a folder, in the order in which people count. */
  list(folder: string): readonly string[] {
    const names = this.pathsIn(folder).map((path) => path.slice(folder.length + 1).split("/")[0]!);
    return [...new Set(names)].toSorted(nameOrder());
  }

  /** All files in a folder, however deep. */
  pathsIn(folder: string): readonly string[] {
    if (isOwn(folder)) this.#project.saves.collect();
    return indexOf(this.#known(folder).$.peek())(folder);
  }

  /** Tells whether there is such a file, or a folder with something in it. Views ask that with each letter of a name. */
  exists(path: string): boolean {
    const known = this.#known(path).$.peek();
    return known.has(path) || indexOf(known)(path).length > 0;
  }

  write(path: string, text: string): void {
    this.#project.write(ownPath(path), text);
  }

  /** Removes a file or a folder, with the changes in it that wait to be saved. */
  remove(path: string): void {
    this.removeAll([path]);
  }

  removeAll(paths: readonly string[]): void {
    const leaving = paths.map(ownPath).flatMap((path) => [path, ...this.pathsIn(path)]);
    this.#project.change(new Map(leaving.map((path) => [path, null])));
  }

  /** A folder is about to go, as its flow or block has another name. */
  tellRenamed(from: string, to: string): void {
    this.#project.tellRenamed(from, to);
  }

  /** Copies a file or a whole folder over what lies there. */
  copy(source: string, target: string): void {
    const [from, to] = [posixPath.normalize(source), posixPath.normalize(target)];
    if (from === to || isPathInside(from, to) || isPathInside(to, from)) {
      throw new Error(`Cannot copy directory to its subdirectory: ${source} -> ${target}`);
    }
    if (![from, to].every((path) => isPathInside(path, workspacePath()))) {
      throw new Error(`Permission denied: ${source} -> ${target}`);
    }
    const copies = [from, ...this.pathsIn(from)].flatMap((path) => {
      const text = this.#project.read(path);
      return text === undefined ? [] : [[to + path.slice(from.length), text] as const];
    });
    this.#project.change(new Map(copies));
  }

  /** Where a copy can go: to the path itself while it is free, and else to one that tells that it is a copy. */
  freePath(path: string): string {
    const extension = posixPath.extname(path);
    const isTaken = (own: string) => this.exists(own + extension);
    return nameOfCopy(path.slice(0, path.length - extension.length), isTaken) + extension;
  }

  async readFile(path: string): Promise<string | undefined> {
    return this.read(path);
  }

  async listManifests(folder: string, type: ManifestType): Promise<readonly ListedManifest[]> {
    return this.manifestNames(folder, type).flatMap((name) => {
      const path = posixPath.join(folder, name, `${type}.zv.yaml`);
      const text = this.read(path);
      return text === undefined ? [] : { name, path, text };
    });
  }

  /** The folders that may hold a manifest. A package with a scope lies one folder deeper. */
  manifestNames(folder: string, type: ManifestType): readonly string[] {
    return this.list(folder).flatMap((name) =>
      type === "package" && name.startsWith("@")
        ? this.list(posixPath.join(folder, name)).map((child) => `${name}/${child}`)
        : name,
    );
  }

  async readLayouts(packageDir: string): Promise<readonly string[]> {
    const paths = this.pathsIn(packageDir).filter((path) => path.endsWith(".ui.zv.json"));
    return paths.flatMap((path) => this.read(path) ?? []);
  }

  /** The files among which this one would be. */
  #known(path: string): ReadableMap<string, string> {
    return isOwn(path) ? this.#project.files : this.#packages;
  }
}

/** Made once for each state of the files: each of hundreds of packages lists its own. */
const indexOf = oncePerObject((files: ReadonlyMap<string, string>) => folderIndex(files.keys()));

/** Whether it lies in the open project, or is its folder. */
function isOwn(path: string): boolean {
  return path === workspacePath() || isPathInside(path, workspacePath());
}

/** Fails for a path that lies, or leads, out of the open project. */
function ownPath(path: string): string {
  const whole = posixPath.normalize(path);
  if (!isPathInside(whole, workspacePath())) throw new Error(`Permission denied: ${path}`);
  return whole;
}
