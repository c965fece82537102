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
    const placeOf = (path: string) => {
      const place = parseManifestPath(path);
      return place?.packageDir === this.#package.packageDir ? place : undefined;
    };
    const left = went.flatMap((path) => placeOf(path) ?? []);
    const arrived = came.flatMap((path) => {
      const place = placeOf(path);
      return place ? { path, type: place.type, text: this.#files.peek(path) ?? "" } : [];
    });
    const length = arrived.reduce((sum, { text }) => sum + text.length, 0);
    if (left.length === 0 && length > readAtOnce) {
      for (const type of new Set(arrived.map((manifest) => manifest.type))) {
        this.#package
          .storeOf(type)
          .refreshAll()
          .catch((error) => console.error(`[WorkspaceWatcher] a new ${type} could not be read`, error));
      }
    } else {
      // At once, so that whoever looks at a block which others have renamed never sees that it is missing.
      batch(() => {
        for (const { path, type, text } of arrived) this.#package.storeOf(type).add(path, text);
        for (const { type, name } of left) this.#package.storeOf(type).remove(name);
      });
    }
    for (const path of [...came.filter((own) => !placeOf(own)), ...changed]) {
      this.#package.refreshFile(path).catch((error) => {
        console.error(`[WorkspaceWatcher] ${path} could not be read`, error);
      });
    }
  }
}
