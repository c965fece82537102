import { cell, derive, type Readable, type Writable } from "#/base/cell";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { joinFiles } from "./join/join-files";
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
    this.#bag.add(stored$.subscribe((text, former) => this.#follow(text, former)));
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

  /** What others have written is joined with what the project doesn't have yet. */
  #follow(text: string | undefined, former: string | undefined): void {
    const draft = this.#draft$.peek();
    if (draft === undefined) return;
    this.#draft$.set(undefined);
    if (text === undefined || text === draft) return;
    const { path } = this;
    const [base, ours, theirs] = [former ?? "", draft, text].map((own) => new Map([[path, own]]));
    const joined = joinFiles({ base: base!, ours: ours!, theirs: theirs!, prefer: "ours" }).files.get(path);
    if (joined !== undefined && joined !== text) this.write(joined);
  }
}
