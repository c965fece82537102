import { cell, observe, type Readable, type Writable } from "#/base/cell";
import { deepEqual } from "#/base/equality";
import { LatestRequest } from "#/base/latest-request";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { SaveQueue } from "#/base/save-queue";
import { flushWithPage } from "#/pages/client/flush-with-page";
import type { BlockInfo } from "#/pages/flow/model/package/shared-block";
import { type EnteredValues, type InputValues, valueOf } from "../run-form/input-values";
import { type AppletData, layAppletChanges, withoutForgotten } from "./applet-data";
import { AppletRun, isOnItsWay, type RunState } from "./applet-run";

/** What is known of an applet's block. */
export type BlockState =
  | { readonly kind: "loading" }
  | { readonly kind: "known"; readonly block: BlockInfo }
  | { readonly kind: "missing" };

export type AppletView = "inputs" | "outputs" | "settings";

type AppletSettingsDraft = Partial<Pick<AppletData, "icon" | "title" | "description">>;

export interface AppletStoreOptions {
  readonly data: AppletData;
  readonly lang$: Readable<string>;
  readonly findBlock: (packageId: string, blockName: string, lang: string) => Promise<BlockInfo | undefined>;
  /** As a run can read them now: what leads to the user's files doesn't hold for long. */
  readonly prepareInputs: (block: BlockInfo, inputs: InputValues) => Promise<InputValues>;
  /** Saves what has changed since the service was last heard of, and answers the applet as it is there now. */
  readonly save: (before: AppletData, after: AppletData) => Promise<AppletData>;
  /** Keeps what the service doesn't have yet on this machine. */
  readonly keep?: (before: AppletData, after: AppletData) => void;
  readonly run?: AppletRun;
}

/** One applet: what the user has said about it, its block, and its runs. */
export class AppletStore implements Disposable {
  readonly id: string;
  readonly $: {
    readonly data$: Readable<AppletData>;
    readonly block$: Readable<BlockState>;
  };
  /** What an open card shows. */
  readonly view$: Writable<AppletView> = cell("inputs");
  /** What the user has entered for the next run. */
  readonly entered$: Writable<EnteredValues> = cell<EnteredValues>(new Map());
  /** What the user has written in the settings and not submitted yet. */
  readonly settings$: Writable<AppletSettingsDraft> = cell<AppletSettingsDraft>({});
  /** Tells whether what the user has changed is safe. */
  readonly saves: SaveQueue;
  readonly run: AppletRun;

  readonly #data$: Writable<AppletData>;
  readonly #block$ = cell<BlockState>({ kind: "loading" }, deepEqual);
  readonly #options: AppletStoreOptions;
  readonly #blockRequests = new LatestRequest();
  readonly #bag = new DisposableBag();
  #lastInputs: InputValues | undefined;
  /** As the service had it when it was last heard of. */
  #stored: AppletData;

  constructor(options: AppletStoreOptions) {
    const { data, lang$, run = new AppletRun(data.id) } = options;
    this.id = data.id;
    this.#options = options;
    this.#stored = data;
    this.#data$ = cell(data, deepEqual);
    this.$ = { data$: this.#data$, block$: this.#block$ };
    this.saves = this.#bag.add(new SaveQueue({ send: () => this.#save() }));
    this.#bag.add(flushWithPage(this.saves));
    this.run = this.#bag.add(run);
    this.#bag.add(run.state$.subscribe((state, former) => this.#turnToRun(state, former)));
    this.#bag.add(this.#blockRequests);
    this.#bag.add(observe(lang$, () => void this.loadBlock()));
  }

  /** Shown at once, and saved. What is to be forgotten isn't even sent. */
  change(changes: Partial<AppletData>): void {
    const next = withoutForgotten({ ...this.#data$.peek(), ...changes });
    if (deepEqual(next, this.#data$.peek())) return;
    this.#data$.set(next);
    this.#options.keep?.(this.#stored, next);
    this.saves.schedule(this.id, () => JSON.stringify(next), 0);
  }

  /** Makes the changes anew that an earlier page couldn't save. */
  repeat(before: AppletData, after: AppletData): void {
    this.change(layAppletChanges(this.#data$.peek(), before, after));
  }

  /** Takes what the service has, unless something newer is on its way there. */
  take(data: AppletData): void {
    if (this.saves.state$.peek().kind === "clean") {
      this.#stored = data;
      this.#data$.set(data);
    }
    if (this.#block$.peek().kind === "missing") void this.loadBlock();
  }

  /** The block in the user's language. One in another language stays until this has come. */
  async loadBlock(): Promise<void> {
    const { packageId, blockName } = this.#data$.peek();
    const { findBlock, lang$ } = this.#options;
    if (this.#block$.peek().kind === "missing") this.#block$.set({ kind: "loading" });
    try {
      await this.#blockRequests.run(
        () => findBlock(packageId, blockName, lang$.peek()),
        (block) => this.#block$.set(block ? { kind: "known", block } : { kind: "missing" }),
      );
    } catch (error) {
      console.warn("[applets] a block can't be had", error);
      if (this.#block$.peek().kind === "loading") this.#block$.set({ kind: "missing" });
    }
  }

  /** What a run begins with that nobody has said anything about. */
  get keptInputs(): InputValues {
    return this.#data$.peek().presetInputs ?? {};
  }

  /** Those of the last run, also what is kept nowhere else; after a restart only what was kept. */
  get lastInputs(): InputValues {
    return this.#lastInputs ?? this.keptInputs;
  }

  /** These inputs with what has been entered since a run last began: so they stand in the form. */
  withEntered(inputs: InputValues): InputValues {
    const all = new Map([...Object.entries(inputs), ...this.entered$.peek()]);
    return Object.fromEntries([...all].filter(([, value]) => value !== undefined));
  }

  /** Keeps the inputs for the next time, and runs it with them. */
  runWith(block: BlockInfo, presetInputs: InputValues): void {
    this.change({ presetInputs });
    this.start(block, presetInputs);
  }

  start(block: BlockInfo, inputs: InputValues): void {
    if (this.#data$.peek().isUntried) this.change({ isUntried: false });
    this.#lastInputs = inputs;
    void this.run.start(() => this.#options.prepareInputs(block, inputs));
  }

  dispose(): void {
    this.#bag.dispose();
  }

  async #save(): Promise<void> {
    const sent = this.#data$.peek();
    this.#stored = await this.#options.save(this.#stored, sent);
    // More may have been changed here meanwhile.
    this.#data$.set(layAppletChanges(this.#stored, sent, this.#data$.peek()));
    this.#options.keep?.(this.#stored, this.#data$.peek());
  }

  /**
   * When a run begins or ends, an open card shows it, and a closed one opens on it. What is being written stays in sight,
   * unless it is the user who has begun the run.
   */
  #turnToRun(state: RunState, former: RunState): void {
    if (former.kind === "starting" && state.kind === "running") this.#forgetEntered();
    const isNews = former.kind === "idle" || isOnItsWay(state) !== isOnItsWay(former);
    const isWriting = this.entered$.peek().size > 0 || Object.keys(this.settings$.peek()).length > 0;
    if (state.kind === "starting" || (isNews && state.kind !== "idle" && !isWriting))
      this.view$.set("outputs");
  }

  /** What the run has got needn't be entered any more. Until then it may be refused, and some of it is kept nowhere else. */
  #forgetEntered(): void {
    const isOther = ([handle, value]: readonly [string, unknown]) =>
      !deepEqual(value, valueOf(this.lastInputs, handle));
    this.entered$.set(new Map([...this.entered$.peek()].filter(isOther)));
  }
}
