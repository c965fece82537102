import { derive, observe } from "#/base/cell";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { noop } from "#/base/noop";
import { retry } from "#/base/retry";
import { SharedStores } from "#/base/shared-stores";
import type { ProjectInput } from "#/contracts/chat-data/project";
import { type CallProcedure, callProcedure } from "#/pages/client/call-procedure";
import { type CloudProject, toProjectPatch, toProjectRecord } from "#/pages/client/cloud-project";
import { createCloudTask } from "#/pages/client/cloud-tasks";
import { followCloudTask } from "#/pages/client/follow-cloud-task";
import { KeptRecords } from "#/pages/client/kept-records";
import { listAllPaged } from "#/pages/client/list-all-paged";
import { pageSignals, type PageSignals } from "#/pages/client/page-signals";
import { RequestError } from "#/pages/client/request-error";
import { UnansweredCreations } from "#/pages/client/unanswered-creations";
import { WindowChannel } from "#/pages/client/window-channel";
import { storePerUser } from "#/pages/session/web-store";
import { GoneProjects } from "./gone-projects";
import { LostValues } from "./lost-values";
import { ProjectStore } from "./project-store";
import { projectsWithUntakenChanges, UntakenChanges } from "./untaken-changes";

interface RunOptions {
  readonly inputValues?: Readonly<Record<string, unknown>>;
  /** Hears how much of it is done, from 0 to 100. */
  readonly onProgress?: (progress: number) => void;
  readonly signal?: AbortSignal;
}

interface Surroundings {
  readonly call?: CallProcedure;
  readonly signals?: PageSignals;
  readonly kept?: KeptRecords;
  /** Where the windows of this machine tell each other which project they have saved. */
  readonly windows?: Pick<WindowChannel, "tell" | "onTold" | "dispose">;
}

const patienceMs = 30 * 24 * 3600_000;

/** The user's projects in the cloud. */
export class ProjectsService implements Disposable {
  readonly #userId: string;
  readonly #call: CallProcedure;
  readonly #signals: PageSignals;
  readonly #kept: KeptRecords;
  readonly #windows: NonNullable<Surroundings["windows"]>;
  readonly #gone: GoneProjects;
  readonly #stores = new SharedStores<ProjectStore>();
  /** Those that the user has deleted, or kept under another id. */
  readonly #decided = new Set<string>();
  readonly #creations = new UnansweredCreations();
  readonly #bag = new DisposableBag();

  constructor(userId: string, surroundings: Surroundings = {}) {
    this.#userId = userId;
    this.#call = surroundings.call ?? callProcedure;
    this.#signals = surroundings.signals ?? pageSignals;
    this.#kept = surroundings.kept ?? new KeptRecords();
    this.#gone = new GoneProjects(userId, this.#kept);
    this.#windows = this.#bag.add(surroundings.windows ?? new WindowChannel(`zavik-project-saves:${userId}`));
    this.#bag.add(this.#windows.onTold((projectId) => this.#stores.get(projectId)?.follow()));
    this.#bag.add(this.#signals.onReturn(() => void this.#sendUntaken()));
    void this.#sendUntaken();
  }

  async createProject(fields: Omit<ProjectInput, "projectId">): Promise<CloudProject> {
    const record = await this.#creations.make(fields, {
      create: (projectId) => this.#call("createProject", { projectId, ...fields }),
      find: (projectId) => this.#call("getProject", { projectId }),
    });
    return toProjectRecord(record);
  }

  /** By id, with those that somebody else has deleted while they were open here, until their user has decided. */
  async listProjects(): Promise<ReadonlyMap<string, CloudProject>> {
    const records = await listAllPaged(
      (page) => this.#call("listProjects", page),
      ({ projectId }) => projectId,
    );
    const projects = new Map(records.map((record) => [record.projectId, toProjectRecord(record)]));
    this.#creations.forget(projects.keys());
    for (const { project } of await this.#gone.list()) {
      if (projects.has(project.id)) this.#gone.forget(project.id);
      else projects.set(project.id, project);
    }
    return projects;
  }

  async getProject(projectId: string): Promise<CloudProject> {
    return toProjectRecord(await this.#call("getProject", { projectId }));
  }

  async getProjectByConversationId(conversationId: string): Promise<CloudProject | undefined> {
    const record = await this.#call("getProjectByConversationId", { conversationId });
    return record ? toProjectRecord(record) : undefined;
  }

  async updateProject(projectId: string, fields: Partial<Omit<CloudProject, "id">>): Promise<void> {
    await this.#call("updateProject", { projectId, updates: toProjectPatch(fields) });
  }

  async deleteProject(projectId: string): Promise<void> {
    await this.#call("deleteProject", { projectId }).catch((error: unknown) => {
      if (!isMissing(error)) throw error;
    });
    this.#letGo(projectId);
  }

  /** Makes a new project of all that is open of one that somebody else has deleted. */
  async keepAsNew(store: ProjectStore): Promise<CloudProject> {
    const { name = "", conversationId, hidden } = store.project$.peek() ?? {};
    const project = await this.createProject({ name, conversationId, hidden });
    const sent = new Map<string, string>();
    const newer = () => store.paths().filter((path) => store.read(path) !== sent.get(path));
    try {
      for (let paths; (paths = newer()).length > 0;) {
        const upsert = Object.fromEntries(paths.map((path) => [path, store.read(path)!]));
        await this.#call("updateProjectFiles", { projectId: project.id, upsert });
        for (const [path, text] of Object.entries(upsert)) sent.set(path, text);
      }
    } catch (error) {
      void this.deleteProject(project.id).catch(noop);
      throw error;
    }
    this.#letGo(store.projectId);
    return project;
  }

  /** Whether the files of a project are still here, though somebody else may have deleted it. */
  holds(projectId: string): boolean {
    return this.#stores.get(projectId) !== undefined;
  }

  /**
   * Opens the files of a project until the bag is emptied; all who have them open share them. What isn't saved by then goes
   * on being sent, and whoever opens the project again meanwhile finds it.
   */
  async openFiles(projectId: string, bag: DisposableBag): Promise<ProjectStore> {
    const store = this.#stores.acquire(projectId, () => {
      const untaken = this.#untakenOf(projectId);
      const lost = this.#lostOf(projectId);
      void lost.load();
      const onSaved = () => this.#windows.tell(projectId);
      const { call, signals } = { call: this.#call, signals: this.#signals };
      return new ProjectStore({ projectId, call, signals, untaken, lost, onSaved });
    });
    // One that somebody else has deleted waits for its user to decide what becomes of it.
    const isUndecided = () => store.isGone$.peek() && !this.#decided.has(projectId);
    const untilSettled = new DisposableBag();
    bag.add(async () => {
      await store.settle(); // what was typed last comes now
      untilSettled.dispose();
      this.#stores.release(projectId, isUndecided());
    });
    await store.refresh().catch(async (error: unknown) => {
      if (!isMissing(error) || !isUndecided()) throw error;
      if (store.files.size > 0) return;
      const gone = (await this.#gone.list()).find(({ project }) => project.id === projectId);
      if (!gone) throw error;
      store.recall(gone.project, gone.texts);
    });
    const isGone$ = derive(() => store.isGone$.value && store.files.$.value);
    untilSettled.add(
      observe(isGone$, (texts) => {
        const project = store.project$.peek();
        if (texts && project && isUndecided()) this.#gone.keep({ project, texts });
      }),
    );
    return store;
  }

  /** Runs a block of a project in the cloud with all that has been changed in it, and answers what the block gives. */
  async runBlock(
    projectId: string,
    blockName: string,
    { inputValues = {}, onProgress, signal }: RunOptions = {},
  ): Promise<unknown> {
    const saves = this.#stores.get(projectId)?.saves;
    await retry(async () => saves?.flush(), { tries: 3, pauseMs: 1000, signal });
    const taskId = await createCloudTask({ type: "web_task", projectID: projectId, blockName, inputValues });
    let told = 0;
    const result = await followCloudTask(taskId, {
      firstPauseMs: 3000,
      signal,
      onAnswer({ status, progress = told }) {
        if (progress === told || status === "success" || status === "failed") return;
        told = progress;
        onProgress?.(progress);
      },
    });
    if (result.status === "failed") {
      throw new RequestError(result.error ?? "The block failed", undefined, undefined, result.error);
    }
    return result.resultData;
  }

  dispose(): void {
    this.#bag.dispose();
    this.#stores.disposeAll();
  }

  #letGo(projectId: string): void {
    this.#decided.add(projectId);
    this.#untakenOf(projectId).clear();
    this.#lostOf(projectId).clear();
    this.#gone.forget(projectId);
    const store = this.#stores.get(projectId);
    if (!store) return;
    store.saves.cancel();
    this.#stores.acquire(projectId, () => store);
    this.#stores.release(projectId);
  }

  #untakenOf(projectId: string): UntakenChanges {
    return new UntakenChanges(this.#userId, projectId, { kept: this.#kept });
  }

  #lostOf(projectId: string): LostValues {
    return new LostValues(this.#userId, projectId, this.#kept);
  }

  /** What earlier pages couldn't send goes out though nobody opens its project. */
  async #sendUntaken(): Promise<void> {
    for (const projectId of await projectsWithUntakenChanges(this.#userId, this.#kept)) {
      if (this.#bag.disposed) return;
      if (this.#stores.get(projectId)) continue;
      const bag = new DisposableBag();
      try {
        await this.openFiles(projectId, bag);
      } catch (error) {
        // The service may be wrong for a while. Nobody waits for a project that has been gone for weeks.
        if (isMissing(error)) this.#untakenOf(projectId).clear({ olderThanMs: patienceMs });
        else console.warn(`[ProjectsService] the changes of ${projectId} still wait`, error);
      }
      bag.dispose();
    }
  }
}

function isMissing(error: unknown): boolean {
  return error instanceof RequestError && error.status === 404;
}

export const projectsServiceOf = storePerUser("projectsService", ({ user }) => {
  return new ProjectsService(user.uid);
});
