import { cell, type Readable, type Writable } from "#/base/cell";
import type { IdeService } from "#/pages/flow/workspace/ide-service";

/** Knows which of a project's files its page shows. */
export class Ide implements IdeService {
  /** The manifest whose designer shows. */
  readonly focusedResource$: Readable<string | undefined>;
  /** The text that is open beside it. */
  readonly editingFile$: Writable<string | undefined> = cell(undefined);

  readonly #focusedResource$ = cell<string | undefined>(undefined);

  constructor() {
    this.focusedResource$ = this.#focusedResource$;
  }

  async openResource(path: string): Promise<void> {
    if (path.endsWith(".zv.yaml")) this.#focusedResource$.set(path);
    else this.editingFile$.set(path);
  }

  async replaceWorkspaceEditorUri(oldPath: string, newPath: string): Promise<void> {
    if (this.#focusedResource$.peek() === oldPath) await this.openResource(newPath);
  }

  /** Nothing shows a file that has been deleted. */
  closeResource(path: string): void {
    if (this.#focusedResource$.peek() === path) this.#focusedResource$.set(undefined);
    if (this.editingFile$.peek() === path) this.editingFile$.set(undefined);
  }
}
