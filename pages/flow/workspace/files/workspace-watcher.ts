import { batch } from "#/base/cell";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import type { MapChanges } from "#/base/map-changes";
import { parseManifestPath } from "../../model/identifiers";
import type { PackageMeta } from "../../model/package/package-meta";
import type { ProjectStore } from "../project/project-store";

const saveDelayMs = 500;

/** So much of new manifests is read in one go, in letters. */
const readAtOnce = 30_000;

/** Keeps the open package and its files in step: edits of either reach the other, and the newer one stays. */
export class WorkspaceWatcher implements Disposable {
  readonly #package: PackageMeta;
  readonly #files: ProjectStore["files"];
  readonly #bag = new DisposableBag();

  constructor(packageMeta: PackageMeta, { files, saves }: ProjectStore) {
    this.#package = packageMeta;
    this.#files = files;
    this.#bag.add(
      packageMeta.onDidEdit((file) => saves.schedule(file.path, () => file.takeText(), saveDelayMs)),
    );
    // What the package has written itself comes back here too; it knows its own texts.
    this.#bag.add(files.subscribe((changes) => this.#follow(changes)));
  }

  dispose(): void {
    this.#bag.dispose();
  }

  #follow({ came, changed, went }: MapChanges<string>): void {
    const isManifest = (path: string) => parseManifestPath(path)?.packageDir === this.#package.packageDir;
    this.#followManifests(came.filter(isManifest), went.filter(isManifest));
    for (const path of [...came.filter((own) => !isManifest(own)), ...changed]) {
      this.#package.refreshFile(path).catch((error) => {
        console.error(`[WorkspaceWatcher] ${path} could not be read`, error);
      });
    }
  }

  #followManifests(came: readonly string[], went: readonly string[]): void {
    const storeOf = (path: string) => this.#package.storeOf(parseManifestPath(path)!.type);
    const textOf = (path: string) => this.#files.peek(path) ?? "";
    const length = came.reduce((sum, path) => sum + textOf(path).length, 0);
    if (went.length === 0 && length > readAtOnce) {
      for (const store of new Set(came.map(storeOf))) {
        store.refreshAll().catch((error) => {
          console.error("[WorkspaceWatcher] new manifests could not be read", error);
        });
      }
      return;
    }
    // At once, so that whoever looks at a block which others have renamed never sees that it is missing.
    batch(() => {
      for (const path of came) storeOf(path).add(path, textOf(path));
      for (const path of went) storeOf(path).remove(parseManifestPath(path)!.name);
    });
  }
}
