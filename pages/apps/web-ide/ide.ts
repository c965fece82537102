import { cell, derive, type Readable, type Writable } from "#/base/cell";
import { isDefined } from "#/base/is-defined";
import { isManifestPath } from "#/pages/flow/model/identifiers";
import type { IdeService } from "#/pages/flow/workspace/ide-service";
import type { JoinedFiles } from "#/pages/flow/workspace/project/join/join-files";
import { newPathOf } from "#/pages/flow/workspace/project/join/new-path";
import type { BlockRuns } from "./block-run";

/** Knows which of a project's files its page shows. Runs go with the blocks to which they belong. */
export class Ide implements IdeService {
  /** The manifest whose designer shows. */
  readonly focusedResource$: Readable<string | undefined>;
  /** Stays the same when the manifest gets another path while people work in it. */
  readonly focusCount$: Readable<number>;
  /** How often people have opened one. */
  readonly openedCount$: Readable<number>;
  /** What showed before it, if people have come from there. */
  readonly former$: Readable<string | undefined>;
  /** The text that is open beside it. */
  readonly editingFile$: Writable<string | undefined> = cell(undefined);

  readonly #focusCount$ = cell(0);
  readonly #openedCount$ = cell(0);
  readonly #focusedResource$ = cell<string | undefined>(undefined);
  /** All that people have left behind them on their way, and not gone back to. */
  readonly #trail$ = cell<readonly string[]>([]);
  readonly #projectId: string;
  readonly #runs: BlockRuns;

  constructor(projectId: string, runs: BlockRuns) {
    this.#projectId = projectId;
    this.#runs = runs;
    this.focusCount$ = this.#focusCount$;
    this.openedCount$ = this.#openedCount$;
    this.focusedResource$ = this.#focusedResource$;
    this.former$ = derive(() => this.#trail$.value.at(-1));
  }

  async openResource(path: string): Promise<void> {
    if (!isManifestPath(path)) {
      this.editingFile$.set(path);
      return;
    }
    this.show(path);
    this.#openedCount$.set(this.#openedCount$.peek() + 1);
  }

  /** Shows a manifest that nobody has asked for just now. Whoever works elsewhere goes on there. */
  show(path: string): void {
    const shown = this.#focusedResource$.peek();
    if (path === shown) return;
    const trail = [...this.#trail$.peek(), shown].filter(isDefined);
    const passed = trail.indexOf(path);
    this.#trail$.set(passed === -1 ? trail : trail.slice(0, passed));
    this.#replace(path);
  }

  /** Somebody else has renamed blocks, or used a name of ours. Whoever works in one of them goes on there. */
  follow(moved: JoinedFiles["moved"]): void {
    for (const open$ of [this.#focusedResource$, this.editingFile$]) {
      const path = open$.peek();
      const newPath = path && newPathOf(path, moved);
      if (path === newPath) continue;
      this.#runs.rename(this.#projectId, path!, newPath!);
      open$.set(newPath);
    }
    this.#trail$.set(this.#trail$.peek().map((path) => newPathOf(path, moved)));
  }

  async replaceWorkspaceEditorUri(oldPath: string, newPath: string): Promise<void> {
    this.#runs.rename(this.#projectId, oldPath, newPath);
    this.#trail$.set(this.#trail$.peek().map((path) => (path === oldPath ? newPath : path)));
    if (this.#focusedResource$.peek() === oldPath) this.#replace(newPath);
  }

  /** Nothing shows a file that has been deleted. */
  closeResource(path: string): void {
    this.#runs.forget(this.#projectId, path);
    this.#trail$.set(this.#trail$.peek().filter((each) => each !== path));
    if (this.#focusedResource$.peek() === path) this.#focusedResource$.set(undefined);
    if (this.editingFile$.peek() === path) this.editingFile$.set(undefined);
  }

  #replace(path: string): void {
    this.#focusCount$.set(this.#focusCount$.peek() + 1);
    this.#focusedResource$.set(path);
  }
}
