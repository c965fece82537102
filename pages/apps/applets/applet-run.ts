import { cell, type Readable } from "#/base/cell";
import { deepEqual } from "#/base/equality";
import type { Disposable } from "#/base/lifetime";
import { createCloudTask, type CloudTaskRecord, type CloudTaskResult } from "#/pages/client/cloud-tasks";
import { followCloudTask } from "#/pages/client/follow-cloud-task";
import type { InputValues } from "../run-form/input-values";
import { runStatusOf } from "./run-status";

/** How the last run of an applet stands. */
export type RunState =
  | { readonly kind: "idle" }
  | { readonly kind: "starting" }
  | {
      readonly kind: "running" | "success" | "failed";
      readonly taskId: string;
      readonly task: CloudTaskResult;
    }
  /** The cloud didn't begin it, or tells no more of it. */
  | { readonly kind: "refused"; readonly error: unknown };

const dayMs = 24 * 3600_000;

const online = { createTask: createCloudTask, followTask: followCloudTask };

/** Runs an applet in the cloud, one run at a time, and follows each by its own id. */
export class AppletRun implements Disposable {
  readonly state$: Readable<RunState>;

  readonly #state$ = cell<RunState>({ kind: "idle" }, deepEqual);
  readonly #appletId: string;
  readonly #cloud: typeof online;
  readonly #end = new AbortController();

  constructor(appletId: string, cloud = online) {
    this.state$ = this.#state$;
    this.#appletId = appletId;
    this.#cloud = cloud;
  }

  /** Never fails: the state tells. While a run goes on, another doesn't begin. */
  async start(prepareInputs: () => Promise<InputValues>): Promise<void> {
    if (isOnItsWay(this.#state$.peek())) return;
    this.#state$.set({ kind: "starting" });
    try {
      const inputValues = await prepareInputs();
      const taskId = await this.#cloud.createTask({ type: "applet", appletID: this.#appletId, inputValues });
      if (!taskId) throw new Error("The cloud began no task");
      this.#take(taskId, { status: "queuing" });
      await this.#follow(taskId);
    } catch (error) {
      this.#refuse(error);
    }
  }

  /** Goes on with what an earlier page began, or shows how it ended, unless something has been run here since. */
  async resume(task: CloudTaskRecord, now = Date.now()): Promise<void> {
    const { taskID, createdAt, startTime, endTime } = task;
    const newsAt = endTime || startTime || createdAt || 0;
    const isRunning = runStatusOf(task) === "running";
    if (this.#state$.peek().kind !== "idle" || now - newsAt >= (isRunning ? 2 : 1) * dayMs) return;
    if (isRunning) {
      this.#take(taskID, task);
      await this.#follow(taskID).catch((error) => this.#refuse(error));
    } else if (runStatusOf(task) !== "idle") await this.#showEnded(taskID);
  }

  dispose(): void {
    this.#end.abort();
    this.#state$.dispose();
  }

  /** What came of a task isn't told where tasks are listed. */
  async #showEnded(taskId: string): Promise<void> {
    const { signal } = this.#end;
    try {
      const ended = await this.#cloud.followTask(taskId, { signal, isUnfinished: () => false });
      if (this.#state$.peek().kind === "idle") this.#take(taskId, ended);
    } catch (error) {
      if (!signal.aborted)
        console.warn("[applets] nobody knows any more what an earlier run has given", error);
    }
  }

  async #follow(taskId: string): Promise<void> {
    await this.#cloud.followTask(taskId, {
      signal: this.#end.signal,
      firstPauseMs: 1000,
      pauseMs: pauseAfter,
      isUnfinished: (task) => runStatusOf(task) === "running",
      onAnswer: (task) => this.#take(taskId, task),
    });
  }

  #take(taskId: string, { status, progress, resultData, error }: CloudTaskResult): void {
    const kind = runStatusOf({ status });
    if (kind === "idle") this.#state$.set({ kind });
    else this.#state$.set({ kind, taskId, task: { status, progress, resultData, error } });
  }

  #refuse(error: unknown): void {
    if (this.#end.signal.aborted) return;
    console.warn("[applets] a run can't go on", error);
    this.#state$.set({ kind: "refused", error });
  }
}

export function isOnItsWay({ kind }: RunState): boolean {
  return kind === "starting" || kind === "running";
}

export function hasFailed({ kind }: RunState): boolean {
  return kind === "failed" || kind === "refused";
}

/** Most runs are short; long ones needn't be asked about every second. */
function pauseAfter(passedMs: number): number {
  if (passedMs < 10_000) return 1000;
  return passedMs < 30_000 ? 5000 : 10_000;
}
