/*
 * Keeps each user's tasks and decides, when a task is made, when it starts, how long it runs and
 * what comes of it. Nothing is executed later: readers compare the stored times with the clock.
 * The control service can change the course that new tasks take, and pausing a queue takes the
 * start time away from tasks that wait, until resuming gives them a new one.
 */
import { randomUUID } from "node:crypto";
import { z } from "zod";
import type { AppletRecord } from "#/contracts/chat-data/applet";
import type { CloudTaskInput } from "#/contracts/cloud-tasks";
import type { DeploymentSettings } from "#/contracts/deployment";
import { pictureAddress } from "../chat/pictures";
import { catalogue, findPackage } from "../packages/catalogue";
import type { Clock, CloudContext, CloudState } from "../service";
import type { CloudTask } from "./cloud-task";
import { FlowRun, type Values } from "./flow-run";

const hour = 3600_000;

/**
 * By default a task waits 2 seconds and then runs for 8. With 0 seconds to run, it has ended as
 * soon as it starts.
 */
const courseSchema = z.strictObject({
  /** How long they wait, and then how long they run. */
  queueSeconds: z.number().nonnegative().default(2),
  seconds: z.number().nonnegative().default(8),
  failure: z.string().optional(),
});

/** The texts of a project's files by path, as they are now. */
export type FilesOf = (uid: string, projectId: string) => ReadonlyMap<string, string>;

/** The tasks of each user, and whether they wait. */
export class CloudTasks {
  readonly #state: CloudState;
  readonly #clock: Clock;
  readonly #settings: DeploymentSettings;
  readonly #pausedQueues: Map<string, true>;
  readonly #filesOf: FilesOf;
  /** How new tasks go. */
  #course = courseSchema.parse({});

  constructor({ state, clock, settings, control }: CloudContext, filesOf: FilesOf) {
    this.#filesOf = filesOf;
    this.#state = state;
    this.#clock = clock;
    this.#settings = settings;
    // One collection for all users, with their ids as keys; being listed is what counts as paused.
    this.#pausedQueues = state.collection("paused-task-queues");
    // A new course replaces the old one as a whole. Tasks that exist keep theirs, since their
    // times and outcome are stored with them, though resuming uses the current queue time.
    control.fault("cloud-tasks", courseSchema, (course) => {
      this.#course = course;
    });
  }

  /** By id, the oldest first. */
  of(uid: string): Map<string, CloudTask> {
    const tasks = this.#state.collection<CloudTask>("cloud-tasks", uid);
    // An empty collection means that the user is new here, so even the first task that is added
    // comes after the past ones.
    if (tasks.size === 0) this.#addPastTasks(tasks);
    return tasks;
  }

  add(uid: string, input: CloudTaskInput, taskID = randomUUID() as string): CloudTask {
    // The id comes last to win over the random one from #create, as a reply of the chat brings its
    // own.
    const task = { ...this.#create(input, this.#outcomeOf(uid, input)), taskID };
    // A task without a start counts as queuing for as long as the queue is paused.
    this.of(uid).set(taskID, this.isPaused(uid) ? { ...task, startsAt: undefined } : task);
    return task;
  }

  isPaused(uid: string): boolean {
    return this.#pausedQueues.has(uid);
  }

  /** Holds back what hasn't begun. */
  pause(uid: string): void {
    this.#pausedQueues.set(uid, true);
    for (const [id, task] of this.of(uid)) {
      // A task that runs or has ended keeps its times, and one already held back counts as 0 and
      // is left alone. Replacing the value of an existing key keeps its place in the map, so
      // neither the loop nor the order of the tasks is disturbed.
      if ((task.startsAt ?? 0) > this.#clock.now()) this.of(uid).set(id, { ...task, startsAt: undefined });
    }
  }

  resume(uid: string): void {
    this.#pausedQueues.delete(uid);
    // All tasks that were held back get the same start, by default 2 seconds from now, however
    // long they had waited before.
    const startsAt = this.#clock.now() + this.#course.queueSeconds * 1000;
    for (const [id, task] of this.of(uid)) {
      if (task.startsAt === undefined) this.of(uid).set(id, { ...task, startsAt });
    }
  }

  /**
   * An applet's workload is its own id, without a manifest. Other tasks are named by package and
   * block, such as "image-studio::remove-background", with "self" as the package of a project's
   * own block.
   */
  #create(input: CloudTaskInput, outcome: Pick<CloudTask, "failure" | "resultData">): CloudTask {
    const packageName = input.type === "serverless" ? input.packageName : "self";
    const blockName = input.type === "applet" ? input.appletID : input.blockName;
    const manifest = `${packageName}::${blockName}`;
    return {
      taskID: randomUUID(),
      type: input.type,
      workloadID: input.type === "applet" ? input.appletID : manifest,
      manifest: input.type === "applet" ? undefined : manifest,
      inputValues: input.inputValues ?? {},
      createdAt: this.#clock.now(),
      startsAt: this.#clock.now() + this.#course.queueSeconds * 1000,
      runsFor: this.#course.seconds * 1000,
      ...outcome,
    };
  }

  /** Decided at once, from what is saved now. */
  #outcomeOf(uid: string, input: CloudTaskInput): Pick<CloudTask, "failure" | "resultData"> {
    const { inputValues = {} } = input;
    // The method is handed on as a plain function, and without the binding it would lose the
    // object whose settings it needs for file addresses.
    const runPackageBlock = this.#runPackageBlock.bind(this);
    // Read outside the try: an error here goes to the caller, while one inside becomes a failed
    // task.
    const files = input.type === "web_task" ? this.#filesOf(uid, input.projectID) : new Map<string, string>();
    try {
      // A failure set through the control comes first, whatever the block would have given.
      if (this.#course.failure) throw new Error(this.#course.failure);
      if (input.type === "applet") {
        const { packageId, blockName } = this.#appletOf(uid, input.appletID);
        // The applet's package id ends in a version, which the catalogue lookup does without:
        // "image-studio-1.2.0" becomes "image-studio".
        return { resultData: runPackageBlock(packageId.replace(/-[\d.]+$/, ""), blockName, inputValues) };
      }
      if (input.type === "serverless") {
        return { resultData: runPackageBlock(input.packageName, input.blockName, inputValues) };
      }
      return { resultData: new FlowRun(files, runPackageBlock).runBlock(input.blockName, inputValues) };
    } catch (error) {
      return { resultData: undefined, failure: (error as Error).message };
    }
  }

  /** The block that a saved applet runs. */
  #appletOf(uid: string, appletId: string): Record<"packageId" | "blockName", string> {
    const applet = this.#state.collection<AppletRecord>("applet", uid).get(appletId);
    // Also thrown for an applet of another user, as only the user's own are searched. The caller
    // turns it into the task's failure text.
    if (!applet) throw new Error(`There is no applet "${appletId}"`);
    return applet.data as Record<"packageId" | "blockName", string>;
  }

  /** What the block gives, by output. */
  #runPackageBlock(packageName: string, blockName: string, inputs: Values): Values {
    const block = findPackage(packageName)?.blocks.find((each) => each.name === blockName);
    if (!block) throw new Error(`There is no block "${blockName}" in "${packageName}"`);
    const defaults = Object.fromEntries(block.inputs.map(({ handle, value }) => [handle, value]));
    // The given inputs win over the defaults of the block.
    if (block.run) return block.run({ ...defaults, ...inputs });
    // A block that can't be run gives its samples, or an empty text for an output without one.
    // File outputs get an address in place of the bare name.
    const results = block.outputs.map(({ handle, schema, sample = "" }) => {
      return [handle, schema["ui:widget"] === "file" ? this.#fileAddress(sample) : sample];
    });
    return Object.fromEntries(results) as Values;
  }

  #fileAddress(name: string): string {
    // Pictures are addressed by their name without the ending, at 1024 by 768; other files lie
    // under "samples" in the public storage.
    if (name.endsWith(".png"))
      return pictureAddress(this.#settings, name.slice(0, -".png".length), 1024, 768);
    return `${this.#settings.endpoints.PROD.cloudStoragePublicDomain}/samples/${name}`;
  }

  /** So that the list isn't empty at first sight. */
  #addPastTasks(tasks: Map<string, CloudTask>): void {
    for (const [index, { name, version, blocks }] of catalogue.slice(0, 3).entries()) {
      // The three tasks date from 60, 40 and 20 hours ago, so they go in with the oldest first, as
      // the map promises.
      const createdAt = this.#clock.now() - (3 - index) * 20 * hour;
      const blockName = blocks[0]!.name;
      const input = { type: "serverless", packageName: name, packageVersion: version, blockName } as const;
      // Only the second one fails. It is given a result as well, but a failed task's record leaves
      // that out.
      const failure = index === 1 ? "The document is protected by a password" : undefined;
      const task = this.#create(input, { failure, resultData: this.#runPackageBlock(name, blockName, {}) });
      // The fixed times replace those of the current course: each task ended 42 seconds after it
      // was made, so it shows as finished from the start.
      tasks.set(task.taskID, {
        ...task,
        createdAt,
        startsAt: createdAt + 2000,
        runsFor: 40_000,
      });
    }
  }
}
