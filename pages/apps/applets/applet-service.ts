/*
 * Holds one user's applets as a map of stores and keeps it in step with the cloud, the local cache
 * and the changes an earlier window couldn't save. A load shows the cached applets first, then
 * lays the cloud's list over them, then repeats unsaved changes and picks up earlier runs. Each
 * store saves through the service, which merges its change into the newest cloud record. Local
 * changes are noted against the moment a list was asked for, so that a late answer can't undo
 * them.
 */
import { hidesEntries, recordWithHidden } from "#/base/answers";
import { cell, derive, type Readable, type Writable } from "#/base/cell";
import { isDefined } from "#/base/is-defined";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { LocalChanges } from "#/base/local-changes";
import type { PagedListState } from "#/base/paged-list";
import { ReactiveMap } from "#/base/reactive-map";
import { createThrottledLoader } from "#/base/throttled-loader";
import type { JsonRecord } from "#/contracts/chat-data/fields";
import { type CallProcedure, callProcedure } from "#/pages/client/call-procedure";
import { getLatestTasks } from "#/pages/client/cloud-tasks";
import { listAllPaged } from "#/pages/client/list-all-paged";
import type { StoredApplet } from "#/pages/client/records/applet";
import { UnreadableAnswerError } from "#/pages/client/request-error";
import { UnansweredCreations } from "#/pages/client/unanswered-creations";
import { registryPackageInfoCache } from "#/pages/flow/workspace/registry/package-info-cache";
import { storePerUser } from "#/pages/session/web-store";
import { readableInputs } from "../run-form/readable-inputs";
import { AppletCache } from "./applet-cache";
import { type AppletData, layAppletChanges, readAppletData } from "./applet-data";
import { AppletStore, type AppletStoreOptions } from "./applet-store";
import { UntakenApplets } from "./untaken-applets";

/**
 * What is left out belongs to a single applet and is filled in by the service; the rest is handed
 * on to each store.
 */
interface AppletServiceOptions extends Omit<AppletStoreOptions, "data" | "save" | "keep"> {
  readonly userId: string;
  readonly call?: CallProcedure;
  readonly latestTasksOf?: typeof getLatestTasks;
  readonly cache?: AppletCache;
  readonly untaken?: UntakenApplets;
}

/** The applets of one user. */
export class AppletService implements Disposable {
  readonly $: {
    /** The newest first. */
    readonly applets$: Readable<readonly AppletStore[]>;
    readonly state$: Readable<PagedListState>;
  };
  /** The applet whose card is open. */
  readonly openId$: Writable<string | undefined> = cell(undefined);

  /**
   * Removing an applet also disposes of its store, which stops following its run.
   */
  readonly #applets = new ReactiveMap<string, AppletStore>([], { onRemoved: (applet) => applet.dispose() });
  readonly #state$ = cell<PagedListState>({ kind: "loading" });
  /**
   * A list gets its mark from ask() before it is sent; an id noted after that counts as newer than
   * the answer.
   */
  readonly #changes = new LocalChanges();
  readonly #options: AppletServiceOptions;
  readonly #call: CallProcedure;
  readonly #cache: AppletCache;
  readonly #untaken: UntakenApplets;
  readonly #creations = new UnansweredCreations();
  readonly #bag = new DisposableBag();

  /**
   * The list is sorted by creation times that are only peeked at, so editing an applet doesn't
   * sort it anew.
   */
  constructor(options: AppletServiceOptions) {
    this.#options = options;
    this.#call = options.call ?? callProcedure;
    this.#cache = options.cache ?? new AppletCache(options.userId);
    this.#untaken = options.untaken ?? new UntakenApplets(options.userId);
    this.#bag.add(this.#applets);
    this.$ = {
      applets$: derive(() =>
        [...this.#applets.values()].toSorted(
          (a, b) => b.$.data$.peek().createdAt - a.$.data$.peek().createdAt,
        ),
      ),
      state$: this.#state$,
    };
  }

  /** Brings the list up to date, at most once in five minutes. Never fails: the state tells, and what was known stays. */
  readonly load = createThrottledLoader(async () => {
    this.#state$.set({ kind: "loading" });
    // Gives something to show before the cloud answers, and also when it can't. Stores that exist
    // already are newer than the cache, so it is skipped then.
    if (this.#applets.size === 0) this.#add(await this.#cache.load());
    // Has to come before the first page is asked for: a change made while pages are still arriving
    // must count as newer.
    const asked = this.#changes.ask();
    try {
      let isWhole = true;
      const records = await listAllPaged(
        async (page) => {
          const answer = await this.#call("listApplets", page);
          // One page with hidden entries is enough to make the whole list incomplete, whatever
          // later pages say.
          isWhole &&= !hidesEntries(answer);
          return answer;
        },
        ({ appletId }) => appletId,
      );
      const listed = records.map(toAppletData).filter(isDefined);
      this.#creations.forget(listed.map(({ id }) => id));
      // Records that can't be read were dropped above. With two records and one of them
      // unreadable, 1 differs from 2, and no applet is taken for deleted.
      this.#take(listed, asked, isWhole && listed.length === records.length);
      this.#state$.set({ kind: "ready", hasMore: false });
    } catch (error) {
      this.#state$.set({ kind: "failed", error });
      // Passed on to the throttled loader, which gets true only from a load that went through.
      // Unsaved changes and earlier runs aren't touched after a failure.
      throw error;
    }
    // Comes after the list was taken, so the stores exist and hold the cloud's data. A change to
    // an applet that is no longer here is passed over.
    void this.#untaken.take((before, after) => this.#applets.peek(after.id)?.repeat(before, after));
    void this.#resumeRuns();
    return true;
  });

  /** Keeps a new applet, and opens it. */
  async add({ id: newId, createdAt, ...wish }: AppletData): Promise<void> {
    // Built from the id that is handed in, which needn't be newId. The wish itself has neither id
    // nor time.
    const toData = (id: string): AppletData => ({ ...wish, id, createdAt });
    const data = await this.#creations.make(
      wish,
      {
        create: async (appletId) => {
          const created = toData(appletId);
          await this.#call("createApplet", { appletId, data: toRecord(created) });
          return created;
        },
        find: async (appletId) => {
          // Only whether this call succeeds matters; its answer is dropped and the data is built
          // from the wish.
          await this.#call("getApplet", { appletId });
          return toData(appletId);
        },
      },
      newId,
    );
    // A list asked for earlier lacks this applet, and without the note its answer would remove it
    // again.
    this.#changes.note(data.id);
    this.#add([data]);
    this.openId$.set(data.id);
    await this.#cache.change([data]);
  }

  async delete(id: string): Promise<void> {
    // The cloud comes first: if it refuses, the error goes to the caller and the applet stays here
    // untouched.
    await this.#call("deleteApplet", { appletId: id });
    this.#changes.noteRemoval(id);
    this.#applets.delete(id);
    // Otherwise a change kept for this applet would outlive it.
    this.#untaken.remove(id);
    await this.#cache.change([], [id]);
  }

  dispose(): void {
    this.#bag.dispose();
  }

  /** Those that are here already stay. */
  #add(applets: readonly AppletData[], leaving: readonly string[] = []): void {
    // An existing store is never replaced, since it holds its run, its unsaved changes and what
    // has been entered.
    const entering = applets.filter(({ id }) => !this.#applets.peek(id));
    const saving: Pick<AppletStoreOptions, "save" | "keep"> = {
      save: (before, after) => this.#save(before, after),
      keep: (before, after) => this.#untaken.keep(before, after),
    };
    const entries = entering.map(
      (data) => [data.id, new AppletStore({ ...this.#options, ...saving, data })] as const,
    );
    this.#applets.change(entries, leaving);
  }

  /** The service takes only whole records, and another window may have changed other fields. */
  async #save(before: AppletData, after: AppletData): Promise<AppletData> {
    const { id } = after;
    // Read right before writing, so that the change is laid on what others have saved. If the
    // title went from "Old" to "Ours" here and the cloud has a new icon meanwhile, the record sent
    // has both.
    const newest = toAppletData(await this.#call("getApplet", { appletId: id }));
    // Stops before the update, so a record that can't be read isn't overwritten.
    if (!newest) throw new UnreadableAnswerError("getApplet");
    const changed = layAppletChanges(newest, before, after);
    // Puts back what reading had hidden in the cloud's record. The store gets the readable part,
    // the cloud and the cache get the full one.
    const data = recordWithHidden(changed, newest);
    await this.#call("updateApplet", { appletId: id, updates: { data: toRecord(data) } });
    this.#changes.note(id);
    await this.#cache.change([data]);
    return changed;
  }

  /** What was changed here since the question is newer than the answer. Of one that isn't whole, what it lacks isn't gone. */
  #take(listed: readonly AppletData[], asked: number, isWhole: boolean): void {
    const isNewer = ({ id }: { readonly id: string }) => this.#changes.isNewer(id, asked);
    const answered = listed.filter((data) => !isNewer(data));
    const ids = new Set(answered.map(({ id }) => id));
    // An applet goes only if the list is whole, doesn't name it, and nothing was noted for it
    // since the question.
    const gone = [...this.#applets.values()].filter(
      (applet) => isWhole && !ids.has(applet.id) && !isNewer(applet),
    );
    const goneIds = gone.map(({ id }) => id);
    // Stores that are here take the new data themselves; the call below then creates only those
    // still lacking.
    for (const data of answered) this.#applets.peek(data.id)?.take(data);
    this.#add(answered, goneIds);
    void this.#cache.change(answered, goneIds);
  }

  /** What still runs is followed, and what has ended since yesterday shows how. */
  async #resumeRuns(): Promise<void> {
    const { latestTasksOf = getLatestTasks } = this.#options;
    const applets = [...this.#applets.values()];
    // Asks for at most 100 applets at a time: 250 make batches of 100, 100 and 50. A batch that
    // fails is reported and the next one still goes out.
    for (let index = 0; index < applets.length; index += 100) {
      const some = applets.slice(index, index + 100);
      try {
        const tasks = await latestTasksOf(some.map(({ id }) => id));
        for (const applet of some) {
          const task = tasks.get(applet.id);
          // Not awaited, since following a running task lasts until it ends and would hold up the
          // other applets.
          if (task) void applet.run.resume(task);
        }
      } catch (error) {
        console.warn("[applets] earlier runs are not shown", error);
      }
    }
  }
}

/**
 * The id is written after the data, so the record's appletId wins over an id inside it.
 */
const toAppletData = ({ appletId, data }: StoredApplet): AppletData | undefined =>
  readAppletData({ ...data, id: appletId });
const toRecord = (data: AppletData): JsonRecord => ({ ...data });

export const appletServiceOf = storePerUser("appletService", (webStore) => {
  const { user, lang$ } = webStore;
  // The block lookup is bound because it is handed on as a bare function and would lose its
  // object.
  return new AppletService({
    userId: user.uid,
    lang$,
    findBlock: registryPackageInfoCache.getBlockInfoByPackageId.bind(registryPackageInfoCache),
    prepareInputs: (block, inputs) => readableInputs(webStore, block, inputs),
  });
});
