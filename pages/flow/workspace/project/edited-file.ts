import { cell, derive, type Readable, type Writable } from "#/base/cell";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { newPathOf } from "./join/new-path";
import type { ProjectStore } from "./project-store";

/** How long after the last edit the project gets the text. */
const writeDelayMs = 500;

/** The text of one of a project's files while somebody writes in it. Who only looks changes nothing. */
export class EditedFile implements Disposable {
  /** With all that was written; nothing when there is no such file. */
  readonly text$: Readable<string | undefined>;

  readonly #draft$ = cell<string | undefined>(undefined);
  readonly #path$: Writable<string>;
  readonly #project: ProjectStore;
  readonly #bag = new DisposableBag();

  constructor(project: ProjectStore, path: string) {
    this.#project = project;
    this.#path$ = cell(path);
    project.saves.collect(path);
    const stored$ = derive(() => project.files.get(this.#path$.value));
    this.text$ = derive(() => this.#draft$.value ?? stored$.value);
    // What others write goes before what was written here and is older.
    this.#bag.add(stored$.subscribe(() => this.#draft$.set(undefined)));
    this.#bag.add(project.onJoined(({ moved }) => this.#path$.set(newPathOf(this.path, moved))));
  }

  /** It changes when the file has to lie elsewhere, since others have used its name or renamed its folder. */
  get path(): string {
    return this.#path$.peek();
  }

  write(text: string): void {
    const { saves } = this.#project;
    if (this.#draft$.peek() === undefined) saves.collect(this.path);
    this.#draft$.set(text);
    saves.schedule(this.path, () => this.#draft$.peek(), writeDelayMs);
  }

  /** Others can read now what was written. */
  settle(): void {
    if (this.#draft$.peek() !== undefined) this.#project.saves.collect(this.path);
  }

  dispose(): void {
    this.settle();
    this.#bag.dispose();
  }
}
