import { type CallableEvent, createEvent, sendEvent } from "#/base/callable-event";
import { cell, type Readable } from "#/base/cell";
import { type Disposable, type Dispose, DisposableBag } from "#/base/lifetime";
import { noop } from "#/base/noop";
import { isPathInside } from "#/base/posix-path";
import { type ReadableMap, ReactiveMap } from "#/base/reactive-map";
import { SaveQueue, type SaveState } from "#/base/save-queue";
import type { ProjectFile } from "#/contracts/chat-data/project";
import type { CallProcedure } from "#/pages/client/call-procedure";
import { systemClock, Timers } from "#/pages/client/clock";
import { type CloudProject, toProjectRecord } from "#/pages/client/cloud-project";
import { flushWithPage } from "#/pages/client/flush-with-page";
import type { PageSignals } from "#/pages/client/page-signals";
import { RequestError } from "#/pages/client/request-error";
import { joinFiles, type JoinedFiles } from "./join/join-files";
import { isStillToSend, type UntakenChange, type UntakenChanges } from "./untaken-changes";

interface ProjectStoreOptions {
  readonly projectId: string;
  readonly call: CallProcedure;
  readonly signals: PageSignals;
  /** Where changes outlive the page until the cloud has them. */
  readonly untaken: UntakenChanges;
}

/** How long after the last change all changed files are sent together. */
const gatherMs = 2000;
const refreshAfterReturnMs = 2000;

/**
 * The files of one project as the page has them: those of the cloud, with all that has been changed here laid over them.
 * A file that somebody else has changed too keeps the page's text; of manifests, layouts and translations, both changes
 * stay.
 */
export class ProjectStore implements Disposable {
  readonly projectId: string;
  readonly project$: Readable<CloudProject | undefined>;
  /** Texts by path, for those who follow them. What was edited a moment ago may be missing: `read` asks for it. */
  readonly files: ReadableMap<string, string>;
  /** Somebody has deleted the project, here or elsewhere. */
  readonly isGone$: Readable<boolean>;
  /** What others have changed has been joined with changes of ours; the files hear of it next. */
  readonly onJoined: CallableEvent<JoinedFiles> = createEvent();
  /** Where live files and side files are scheduled, each by its one owner. It tells whether all is safe. */
  readonly saves: SaveQueue;

  readonly #project$ = cell<CloudProject | undefined>(undefined);
  readonly #isGone$ = cell(false);
  readonly #files = new ReactiveMap<string, string>();
  /** Texts as the cloud had them when it was last heard of. */
  #cloudTexts = new Map<string, string>();
  readonly #call: CallProcedure;
  readonly #untaken: UntakenChanges;
  readonly #timers = new Timers(systemClock);
  readonly #bag = new DisposableBag();
  #cancelRefresh: Dispose = noop;
  /** That of the files as we know them. It grows by one with each update, whoever makes it. */
  #version: number | undefined;

  constructor({ projectId, call, signals, untaken }: ProjectStoreOptions) {
    this.projectId = projectId;
    this.project$ = this.#project$;
    this.isGone$ = this.#isGone$;
    this.files = this.#files;
    this.#call = call;
    this.#untaken = untaken;
    this.#bag.add(this.#files);
    this.#bag.add(this.onJoined);
    this.saves = new SaveQueue({ send: (changes) => this.#send(changes), gatherMs, accept: this.#accept });
    this.#bag.add(this.saves.state$.subscribe((state) => this.#isGone$.set(isProjectGone(state))));
    this.#bag.add(this.#timers);
    this.#bag.add(flushWithPage(this.saves, signals));
    this.#bag.add(signals.onReturn(() => this.#refreshSoon(refreshAfterReturnMs)));
  }

  read(path: string): string | undefined {
    this.saves.collect(path);
    return this.#files.peek(path);
  }

  paths(): string[] {
    this.saves.collect();
    return [...this.#files.$.peek().keys()];
  }

  write(path: string, text: string): void {
    this.#change(path, text);
  }

  /** Removes a file or a folder, with all changes in it that haven't been saved. */
  remove(path: string): void {
    for (const own of this.paths()) {
      if (own === path || isPathInside(own, path)) this.#change(own, null);
    }
  }

  /** Takes over what others have changed, and what earlier pages couldn't send. */
  async refresh(): Promise<void> {
    const { projectId } = this;
    await this.saves.between(async () => {
      const project = await this.#call("getProject", { projectId });
      this.#project$.set(toProjectRecord(project));
      if (project.filesVersion === undefined || project.filesVersion !== this.#version) {
        const files = await this.#call("getProjectFiles", { projectId });
        this.saves.collect();
        const formerTexts = this.#cloudTexts;
        this.#cloudTexts = new Map(files.map((file) => [file.path, textOf(file)]));
        const texts = new Map(this.#cloudTexts);
        for (const [path, text] of this.saves.unsaved) setText(texts, path, text);
        const takeOver = this.#joinChanges(formerTexts);
        this.#files.replace(texts);
        takeOver();
        this.#version = project.filesVersion;
      }
      this.#goOnWith(await this.#untaken.take());
    });
  }

  /** Sends what isn't safe yet, and ends when nothing is left of it, however long that takes. */
  async settle(): Promise<void> {
    const { state$ } = this.saves;
    const isSettled = (state: SaveState) => state.kind === "clean" || isProjectGone(state);
    this.saves.unmute();
    await this.saves.flush().catch(noop);
    if (isSettled(state$.peek())) return;
    await new Promise<void>((resolve) => {
      const stop = state$.subscribe((state) => {
        if (!isSettled(state)) return;
        stop();
        resolve();
      });
    });
  }

  /** What isn't safe yet has one more chance. */
  dispose(): void {
    this.#bag.dispose();
    void this.saves
      .flush()
      .catch(noop)
      .then(() => this.saves.dispose());
  }

  #change(path: string, text: string | null): void {
    // Whoever still holds back a text learns that it is an older one.
    this.saves.collect(path);
    this.saves.schedule(path, () => text, 0);
    this.saves.collect(path);
  }

  /** Flows are changed by people and by their assistants at the same time. */
  #joinChanges(base: ReadonlyMap<string, string>): () => void {
    const ours = new Map(base);
    for (const [path, text] of this.saves.unsaved) setText(ours, path, text);
    const joined = joinFiles({ base, ours, theirs: this.#cloudTexts, prefer: "ours" });
    const { files } = joined;
    sendEvent(this.onJoined, joined);
    return () => {
      for (const path of this.saves.unsaved.keys()) {
        if (files.get(path) !== ours.get(path)) this.#change(path, files.get(path) ?? null);
      }
    };
  }

  #goOnWith(changes: readonly UntakenChange[]): void {
    this.saves.collect();
    const { unsaved } = this.saves;
    for (const change of changes) {
      const { path, text } = change;
      if (unsaved.has(path)) this.#keep(path, unsaved.get(path)!);
      else if (isStillToSend(change, this.#cloudTexts.get(path) ?? null)) this.#change(path, text);
    }
  }

  #keep(path: string, text: string | null, isSent = false): void {
    this.#untaken.keep({ path, text, before: this.#cloudTexts.get(path) ?? null, isSent });
  }

  readonly #accept = (path: string, text: string | null): boolean => {
    if (this.#files.peek(path) === (text ?? undefined)) return false;
    setText(this.#files, path, text);
    this.#keep(path, text);
    return true;
  };

  async #send(changes: ReadonlyMap<string, string | null>): Promise<void> {
    const upsert: Record<string, string> = {};
    const deleted: string[] = [];
    for (const [path, text] of changes) {
      if (text === null) deleted.push(path);
      else upsert[path] = text;
      this.#keep(path, text, true);
    }
    const { projectId } = this;
    const update = this.#call("updateProjectFiles", { projectId, upsert, delete: deleted });
    const { filesVersion } = await update.catch((error: unknown) => {
      const { unsaved } = this.saves;
      for (const path of changes.keys()) if (unsaved.has(path)) this.#keep(path, unsaved.get(path)!);
      throw error;
    });
    for (const [path, text] of changes) {
      setText(this.#cloudTexts, path, text);
      if (this.saves.unsaved.get(path) === text) this.#untaken.remove(path);
    }
    const isNext = this.#version !== undefined && filesVersion === this.#version + 1;
    this.#version = isNext ? filesVersion : undefined;
    if (!isNext) this.#refreshSoon();
  }

  /** Somebody else may have been at work. */
  #refreshSoon(delay = 0): void {
    this.#cancelRefresh();
    this.#cancelRefresh = this.#timers.after(delay, () => {
      this.refresh().catch((error) => console.warn("[ProjectStore] the files were not refreshed", error));
    });
  }
}

function setText(
  texts: Map<string, string> | ReactiveMap<string, string>,
  path: string,
  text: string | null,
): void {
  if (text === null) texts.delete(path);
  else texts.set(path, text);
}

function isProjectGone(state: SaveState): boolean {
  return state.kind === "failed" && state.error instanceof RequestError && state.error.status === 404;
}

/** A JSON document may come as an object. */
function textOf({ content }: ProjectFile): string {
  if (!content) return "";
  return typeof content === "string" ? content : JSON.stringify(content, undefined, 2);
}
