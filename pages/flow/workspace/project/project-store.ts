import { type CallableEvent, createEvent, sendEvent } from "#/base/callable-event";
import { batch, type Readable } from "#/base/cell";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { noop } from "#/base/noop";
import { type ReadableMap, ReactiveMap } from "#/base/reactive-map";
import { type FileChanges, SaveQueue, type SaveState } from "#/base/save-queue";
import type { CallProcedure } from "#/pages/client/call-procedure";
import { systemClock, Timers } from "#/pages/client/clock";
import type { CloudProject } from "#/pages/client/cloud-project";
import { flushWithPage } from "#/pages/client/flush-with-page";
import { onAttention, type PageSignals } from "#/pages/client/page-signals";
import { mayPass } from "#/pages/client/request";
import { changesBetween, CloudFiles, withChanges } from "./cloud-files";
import { FolderHistory } from "./folder-history";
import { joinAside, takesLong } from "./join-aside";
import type { GaveWay, JoinedFiles, Texts } from "./join/join-files";
import type { LostValues } from "./lost-values";
import { inRenamedFolders, withoutLaterFiles } from "./renamed-folder";
import type { UntakenChange, UntakenChanges } from "./untaken-changes";

interface ProjectStoreOptions {
  readonly projectId: string;
  readonly call: CallProcedure;
  readonly signals: PageSignals;
  /** Where changes outlive the page until the cloud has them. */
  readonly untaken: UntakenChanges;
  readonly lost: LostValues;
  /** Hears of each save. */
  readonly onSaved?: () => void;
}

/** How long after the last change all changed files are sent together. */
const gatherMs = 2000;
const askEveryMs = 30_000;
/** How often a save goes out, joined with what others have saved in the meantime, before it counts as failed. */
const maxTries = 10;

/**
 * The files of one project as the page has them: those of the cloud, with all that has been changed here laid over them.
 * It follows what others save, and joins both: nobody's changes go unless somebody has seen them.
 */
export class ProjectStore implements Disposable {
  readonly projectId: string;
  readonly project$: Readable<CloudProject | undefined>;
  /** Texts by path, for those who follow them. What was edited a moment ago may be missing: `read` asks for it. */
  readonly files: ReadableMap<string, string>;
  /** Somebody has deleted the project, here or elsewhere. */
  readonly isGone$: Readable<boolean>;
  /** What others have changed has been joined with all that is here; the files hear of it next. */
  readonly onJoined: CallableEvent<JoinedFiles> = createEvent();
  /** Values that were lost where two have changed the same, until somebody has shown them. */
  readonly gaveWay$: Readable<readonly GaveWay[]>;
  /** Where live files and side files are scheduled, each by its one owner. It tells whether all is safe. */
  readonly saves: SaveQueue;

  readonly #files = new ReactiveMap<string, string>();
  readonly #cloud: CloudFiles;
  readonly #untaken: UntakenChanges;
  readonly #lost: LostValues;
  readonly #onSaved: () => void;
  #folders = new FolderHistory();
  readonly #timers = new Timers(systemClock);
  readonly #bag = new DisposableBag();
  readonly #signals: PageSignals;
  #isAboutToFollow = false;

  constructor({ projectId, call, signals, untaken, lost, onSaved = noop }: ProjectStoreOptions) {
    this.projectId = projectId;
    this.#cloud = new CloudFiles(projectId, call);
    this.project$ = this.#cloud.project$;
    this.isGone$ = this.#cloud.isGone$;
    this.gaveWay$ = lost.$;
    this.files = this.#files;
    this.#untaken = untaken;
    this.#lost = lost;
    this.#onSaved = onSaved;
    this.#signals = signals;
    this.#bag.add(this.onJoined);
    this.saves = new SaveQueue({ send: (changes) => this.#send(changes), gatherMs, accept: this.#accept });
    this.#bag.add(this.#timers);
    this.#bag.add(flushWithPage(this.saves, signals));
    this.#bag.add(onAttention(() => this.follow(), signals));
    this.#timers.every(askEveryMs, () => this.follow());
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
    this.change(new Map([[path, text]]));
  }

  /** Writes files, and removes those without a text, with all changes in them that haven't been saved. */
  change(changes: FileChanges): void {
    // Whoever still holds back a text learns that it is an older one.
    for (const path of changes.keys()) this.saves.collect(path);
    // And whoever follows the files hears once of all that change.
    batch(() => this.saves.write(changes));
  }

  /** The user gives the folder of a flow or block another name: what others change in it goes there, too. */
  tellRenamed(from: string, to: string): void {
    this.#folders.rename(from, to);
  }

  /** Takes over what others have changed, and what earlier pages couldn't send. */
  async refresh(): Promise<void> {
    await this.saves.between(() => this.#takeNews());
  }

  /** The same while somebody looks, when others may have been at work. Nobody waits for it: when it fails, it comes again. */
  follow(): void {
    if (this.#isAboutToFollow || !this.#signals.isActive()) return;
    this.#isAboutToFollow = true;
    const followed = this.saves.between(async () => {
      this.#isAboutToFollow = false;
      if (!this.#bag.disposed) await this.#takeNews();
    });
    followed.catch((error) => console.warn("[ProjectStore] the files were not refreshed", error));
  }

  /** Shows a project that somebody else has deleted as it was when it was last open here. */
  recall(project: CloudProject, texts: Texts): void {
    this.#cloud.recall(project, texts);
    this.#files.replace(texts);
  }

  /** Somebody else's value was replaced by one that the user had begun to enter before it came. */
  tellReplaced(value: GaveWay): void {
    this.#lost.add([value]);
  }

  /** The user has been told of the lost values. */
  forgetGaveWay(): void {
    this.#lost.clear();
  }

  /** Sends what isn't safe yet, and ends when nothing is left of it, however long that takes. */
  async settle(): Promise<void> {
    const { state$ } = this.saves;
    const isSettled = (state: SaveState) =>
      state.kind === "clean" || (state.kind === "failed" && this.isGone$.peek());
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
      .then(() => {
        this.saves.dispose();
        this.#files.dispose();
      });
  }

  readonly #accept = (path: string, text: string | null): boolean => {
    if (this.#files.peek(path) === (text ?? undefined)) return false;
    if (text === null) this.#files.delete(path);
    else this.#files.set(path, text);
    void this.#untaken.keep([this.#cloud.toUntaken(path, text)]);
    return true;
  };

  /** Whoever was faster is joined, and nobody sees a failure for that. */
  async #send(changes: FileChanges): Promise<void> {
    if (this.#cloud.isUncertain && (await this.#catchUp())) changes = this.saves.unsaved;
    for (let tries = 1; changes.size > 0; tries++) {
      try {
        const saved = this.#cloud.save(changes);
        this.#keep(changes);
        await saved;
        break;
      } catch (error) {
        const hasJoined = await this.#catchUp().catch(() => undefined);
        // A connection that broke for a moment is no failure either.
        const isBack = hasJoined === false && tries === 1 && mayPass(error);
        if ((!hasJoined && !isBack) || tries === maxTries) throw error;
        this.saves.collect();
        changes = this.saves.unsaved;
        this.saves.replace(changes);
      }
    }
    // What has been changed since stands on what was saved.
    const { unsaved } = this.saves;
    const newer = new Map([...unsaved].filter(([path, text]) => changes.get(path) !== text));
    this.#keep(
      newer,
      [...changes.keys()].filter((path) => !newer.has(path)),
    );
    if (this.#cloud.isUncertain) this.follow();
    this.#onSaved();
  }

  async #takeNews(): Promise<void> {
    await this.#catchUp();
    await this.#untaken.take((changes) => this.#goOnWith(changes));
  }

  /** Joins what others have saved since we last heard of them. Answers whether there was anything. */
  async #catchUp(): Promise<boolean> {
    const news = await this.#cloud.askForNews();
    if (!news) return false;
    const { base, theirs, take } = news;
    const collect = () => {
      this.saves.collect();
      return { base, ours: this.#files.$.peek(), theirs, prefer: "ours" } as const;
    };
    let files = collect();
    let joined: JoinedFiles | undefined;
    for (let tries = 1; !joined && tries < maxTries && takesLong(files); tries++) {
      const answer = await joinAside({ files, known: this.#folders.known });
      const { ours } = files;
      files = collect();
      if (files.ours !== ours) continue; // the user has gone on meanwhile
      joined = answer.joined;
      this.#folders = new FolderHistory(answer.known);
    }
    joined ??= this.#folders.join(files);
    take();
    sendEvent(this.onJoined, joined);
    this.#show(joined);
    return true;
  }

  /** Nobody has seen for a while what an ended page has left: where both have changed the same, it gives way. */
  #goOnWith(left: readonly UntakenChange[]): readonly UntakenChange[] {
    this.saves.collect();
    const theirs = this.#files.$.peek();
    const changes = inRenamedFolders(left, theirs);
    const known = withoutLaterFiles(theirs, changes);
    const base = withChanges(known, this.#cloud.baseOf(changes));
    const ours = withChanges(known, new Map(changes.map(({ path, text }) => [path, text])));
    this.#show(this.#folders.join({ base, ours, theirs, prefer: "theirs" }));
    return [...this.saves.unsaved].map(([path, text]) => this.#cloud.toUntaken(path, text));
  }

  #show({ files, gaveWay }: JoinedFiles): void {
    const former = this.saves.unsaved;
    const changes = changesBetween(this.#cloud.texts, files);
    this.saves.replace(changes);
    this.#keep(
      changes,
      [...former.keys()].filter((path) => !changes.has(path)),
    );
    this.#files.replace(files);
    this.#lost.add(gaveWay);
  }

  #keep(changes: FileChanges, leaving: readonly string[] = []): void {
    if (changes.size + leaving.length === 0) return;
    const kept = [...changes].map(([path, text]) => this.#cloud.toUntaken(path, text));
    void this.#untaken.keep(kept, leaving);
  }
}
