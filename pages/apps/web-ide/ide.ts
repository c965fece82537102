import { cell, type Readable, type Writable } from "#/base/cell";
import type { IdeService } from "#/pages/flow/workspace/ide-service";
import type { BlockRuns } from "./block-run";

/** Knows which of a project's files its page shows. Runs go with the blocks to which they belong. */
export class Ide implements IdeService {
  /** The manifest whose designer shows. */
  readonly focusedResource$: Readable<string | undefined>;
  /** The text that is open beside it. */
  readonly editingFile$: Writable<string | undefined> = cell(undefined);

  readonly #focusedResource$ = cell<string | undefined>(undefined);
  readonly #projectId: string;
  readonly #runs: BlockRuns;

  constructor(projectId: string, runs: BlockRuns) {
    this.#projectId = projectId;
    this.#runs = runs;
    this.focusedResource$ = this.#focusedResource$;
  }

  async openResource(path: string): Promise<void> {
    if (path.endsWith(".zv.yaml")) this.#focusedResource$.set(path);
    else this.editingFile$.set(path);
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
