import { randomUUID } from "node:crypto";
import { z } from "zod";
import type { CloudTaskInput } from "#/contracts/cloud-tasks";
import type { DeploymentSettings } from "#/contracts/deployment";
import { pictureAddress } from "../chat/pictures";
import { catalogue, findPackage } from "../packages/catalogue";
import type { Clock, CloudContext, CloudState } from "../service";
import type { CloudTask } from "./cloud-task";

const queueTime = 2000;
const hour = 3600_000;

const courseSchema = z.strictObject({
  seconds: z.number().nonnegative().default(8),
  failure: z.string().optional(),
});

/** The tasks of each user, and whether they wait. */
export class CloudTasks {
  readonly #state: CloudState;
  readonly #clock: Clock;
  readonly #settings: DeploymentSettings;
  readonly #pausedQueues: Map<string, true>;
  /** How new tasks go. */
  #course = courseSchema.parse({});

  constructor({ state, clock, settings, control }: CloudContext) {
    this.#state = state;
    this.#clock = clock;
    this.#settings = settings;
    this.#pausedQueues = state.collection("paused-task-queues");
    control.fault("cloud-tasks", courseSchema, (course) => {
      this.#course = course;
    });
  }

  /** By id, the oldest first. */
  of(uid: string): Map<string, CloudTask> {
    const tasks = this.#state.collection<CloudTask>("cloud-tasks", uid);
    if (tasks.size === 0) this.#addPastTasks(tasks);
    return tasks;
  }

  add(uid: string, input: CloudTaskInput, taskID = randomUUID() as string): CloudTask {
    const task = { ...this.#create(input), taskID };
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
      if ((task.startsAt ?? 0) > this.#clock.now()) this.of(uid).set(id, { ...task, startsAt: undefined });
    }
  }

  resume(uid: string): void {
    this.#pausedQueues.delete(uid);
    const startsAt = this.#clock.now() + queueTime;
    for (const [id, task] of this.of(uid)) {
      if (task.startsAt === undefined) this.of(uid).set(id, { ...task, startsAt });
    }
  }

  #create(input: CloudTaskInput): CloudTask {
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
      startsAt: this.#clock.now() + queueTime,
      runsFor: this.#course.seconds * 1000,
      failure: this.#course.failure,
      resultData: this.#resultOf(packageName, blockName),
    };
  }

  /** What the block gives, by output. */
  #resultOf(packageName: string, blockName: string): Record<string, string> {
    const block = findPackage(packageName)?.blocks.find((each) => each.name === blockName);
    if (!block) return { result: this.#fileAddress(`${blockName}.png`) };
    const results = block.outputs.map(({ handle, schema, sample }) => {
      return [handle, schema["ui:widget"] === "file" ? this.#fileAddress(sample) : sample];
    });
    return Object.fromEntries(results);
  }

  #fileAddress(name: string): string {
    if (name.endsWith(".png"))
      return pictureAddress(this.#settings, name.slice(0, -".png".length), 1024, 768);
    return `${this.#settings.endpoints.PROD.cloudStoragePublicDomain}/samples/${name}`;
  }

  /** So that the list isn't empty at first sight. */
  #addPastTasks(tasks: Map<string, CloudTask>): void {
    for (const [index, { name, version, blocks }] of catalogue.slice(0, 3).entries()) {
      const createdAt = this.#clock.now() - (3 - index) * 20 * hour;
      const task = this.#create({
        type: "serverless",
        packageName: name,
        packageVersion: version,
        blockName: blocks[0]!.name,
      });
      const failure = index === 1 ? "The document is protected by a password" : undefined;
      tasks.set(task.taskID, {
        ...task,
        createdAt,
        startsAt: createdAt + queueTime,
        runsFor: 40_000,
        failure,
      });
    }
  }
}
