import { cell, type Readable, type Writable } from "#/base/cell";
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
  /** The text that is open beside it. */
  readonly editingFile$: Writable<string | undefined> = cell(undefined);

  readonly #focusCount$ = cell(0);
  readonly #focusedResource$ = cell<string | undefined>(undefined);
  readonly #projectId: string;
  readonly #runs: BlockRuns;

  constructor(projectId: string, runs: BlockRuns) {
    this.#projectId = projectId;
    this.#runs = runs;
    this.focusCount$ = this.#focusCount$;
    this.focusedResource$ = this.#focusedResource$;
  }

  async openResource(path: string): Promise<void> {
    if (!path.endsWith(".zv.yaml")) this.editingFile$.set(path);
    else if (path !== this.#focusedResource$.peek()) {
      this.#focusCount$.set(this.#focusCount$.peek() + 1);
      this.#focusedResource$.set(path);
    }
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
  }

  async replaceWorkspaceEditorUri(oldPath: string, newPath: string): Promise<void> {
    this.#runs.rename(this.#projectId, oldPath, newPath);
    if (this.#focusedResource$.peek() === oldPath) await this.openResource(newPath);
  }

  /** Nothing shows a file that has been deleted. */
  closeResource(path: string): void {
    this.#runs.forget(this.#projectId, path);
    if (this.#focusedResource$.peek() === path) this.#focusedResource$.set(undefined);
    if (this.editingFile$.peek() === path) this.editingFile$.set(undefined);
  }
}
