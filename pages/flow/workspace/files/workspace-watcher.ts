import { batch } from "#/base/cell";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import type { MapChanges } from "#/base/map-changes";
import { parseManifestPath } from "../../model/identifiers";
import type { PackageMeta } from "../../model/package/package-meta";
import type { ProjectStore } from "../project/project-store";

const saveDelayMs = 500;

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
    const placeOf = (path: string) => {
      const place = parseManifestPath(path);
      return place?.packageDir === this.#package.packageDir ? place : undefined;
    };
    // At once, so that whoever looks at a block which others have renamed never sees that it is missing.
    batch(() => {
      for (const path of came) {
        const place = placeOf(path);
        if (place) this.#package.storeOf(place.type).add(path, this.#files.peek(path) ?? "");
      }
      for (const path of went) {
        const place = placeOf(path);
        if (place) this.#package.storeOf(place.type).remove(place.name);
      }
    });
    for (const path of [...came.filter((own) => !placeOf(own)), ...changed]) {
      this.#package.refreshFile(path).catch((error) => {
        console.error(`[WorkspaceWatcher] ${path} could not be read`, error);
      });
    }
  }
}
