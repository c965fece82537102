import type { Disposable, DisposableBag } from "#/base/lifetime";
import { retry } from "#/base/retry";
import { SharedStores } from "#/base/shared-stores";
import { generateUuid } from "#/base/uuid";
import type { ProjectInput } from "#/contracts/chat-data/project";
import { type CallProcedure, callProcedure } from "#/pages/client/call-procedure";
import { type CloudProject, toProjectPatch, toProjectRecord } from "#/pages/client/cloud-project";
import { createCloudTask } from "#/pages/client/cloud-tasks";
import { followCloudTask } from "#/pages/client/follow-cloud-task";
import { listAllPaged } from "#/pages/client/list-all-paged";
import { pageSignals, type PageSignals } from "#/pages/client/page-signals";
import { storePerUser } from "#/pages/session/web-store";
import { ProjectStore } from "./project-store";

interface RunOptions {
  readonly inputValues?: Readonly<Record<string, unknown>>;
  /** Hears how much of it is done, from 0 to 100. */
  readonly onProgress?: (progress: number) => void;
  readonly signal?: AbortSignal;
}

/** The user's projects in the cloud. */
export class ProjectsService implements Disposable {
  readonly #call: CallProcedure;
  readonly #signals: PageSignals;
  readonly #stores = new SharedStores<ProjectStore>();

  constructor(call: CallProcedure = callProcedure, signals: PageSignals = pageSignals) {
    this.#call = call;
    this.#signals = signals;
  }

  async createProject(fields: Omit<ProjectInput, "projectId">): Promise<CloudProject> {
    return toProjectRecord(await this.#call("createProject", { projectId: generateUuid(), ...fields }));
  }

  /** By id. */
  async listProjects(): Promise<ReadonlyMap<string, CloudProject>> {
    const records = await listAllPaged(
      (page) => this.#call("listProjects", page),
      ({ projectId }) => projectId,
    );
    return new Map(records.map((record) => [record.projectId, toProjectRecord(record)]));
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
    await this.#call("deleteProject", { projectId });
    this.#stores.get(projectId)?.saves.cancel();
  }

  /**
   * Opens the files of a project until the bag is emptied; all who have them open share them. What isn't saved by then goes
   * on being sent, and whoever opens the project again meanwhile finds it.
   */
  async openFiles(projectId: string, bag: DisposableBag): Promise<ProjectStore> {
    const store = this.#stores.acquire(projectId, () => {
      return new ProjectStore({ projectId, call: this.#call, signals: this.#signals });
    });
    bag.add(() => void store.settle().then(() => this.#stores.release(projectId)));
    await store.refresh();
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
      patience: 20,
      signal,
      onAnswer({ status, progress = told }) {
        if (progress === told || status === "success" || status === "failed") return;
        told = progress;
        onProgress?.(progress);
      },
    });
    if (result.status === "failed") throw new Error(result.error ?? "The block failed");
    return result.resultData;
  }

  dispose(): void {
    this.#stores.disposeAll();
  }
}

/** @public */
export const projectsServiceOf = storePerUser("projectsService", () => new ProjectsService());
