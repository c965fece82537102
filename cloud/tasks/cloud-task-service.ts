import { randomUUID } from "node:crypto";
import { z } from "zod";
import {
  type CloudTaskDashboard,
  CloudTaskInput,
  type CloudTaskPage,
  type CloudTaskRecord,
  type CloudTaskResult,
} from "#/contracts/cloud-tasks";
import { pictureAddress } from "../chat/pictures";
import { HttpError } from "../http/http-error";
import { createRoutes, signedInUser } from "../http/routes";
import { catalogue, findPackage } from "../packages/catalogue";
import type { CloudContext, CloudRequest, CloudService } from "../service";

/** What was decided when the task was made. Its state follows from the time, so nothing runs and a restart changes nothing. */
interface StoredTask {
  readonly taskID: string;
  readonly workloadID: string;
  readonly workload: "applet" | "web_task" | "serverless";
  readonly manifest?: string;
  readonly inputValues: Record<string, unknown>;
  readonly createdAt: number;
  /** When it begins to run; open while the queue is paused. */
  readonly startsAt?: number;
  readonly runsFor: number;
  readonly failure?: string;
  readonly resultData: unknown;
}

const queueTime = 2000; // milliseconds, before a task runs
const tasksPerPage = 20;

const courseSchema = z.strictObject({
  seconds: z.number().nonnegative().default(8),
  /** The text with which the tasks fail. */
  failure: z.string().optional(),
});

/** Runs blocks for the user: in pretence, with the course and the results of real tasks. */
export function createCloudTaskService({ state, control, clock, settings }: CloudContext): CloudService {
  const paused = state.collection<true>("paused-task-queues");
  let course = courseSchema.parse({});
  control.fault("cloud-tasks", courseSchema, (input) => {
    course = input;
  });

  const tasksOf = (request: CloudRequest): Map<string, StoredTask> => {
    const tasks = state.collection<StoredTask>("cloud-tasks", signedInUser(request).uid);
    if (tasks.size === 0) for (const task of pastTasks()) tasks.set(task.taskID, task);
    return tasks;
  };
  const recordsOf = (request: CloudRequest): CloudTaskRecord[] =>
    [...tasksOf(request).values()].map((task) => recordOf(task, clock.now()));

  const resultOf = (packageName: string, blockName: string) => {
    const block = findPackage(packageName)?.blocks.find((each) => each.name === blockName);
    const addressOf = (name: string) =>
      name.endsWith(".png")
        ? pictureAddress(settings, name.slice(0, -".png".length), 1024, 768)
        : `${settings.endpoints.PROD.cloudStoragePublicDomain}/samples/${name}`;
    if (!block) return { result: addressOf(`${blockName}.png`) };
    return Object.fromEntries(
      block.outputs.map(({ handle, schema, sample }) => [
        handle,
        schema["ui:widget"] === "file" ? addressOf(sample) : sample,
      ]),
    );
  };

  const createTask = (input: z.output<typeof CloudTaskInput>): StoredTask => {
    const packageName = input.type === "serverless" ? input.packageName : "self";
    const blockName = input.type === "applet" ? input.appletID : input.blockName;
    return {
      taskID: randomUUID(),
      workload: input.type,
      workloadID: input.type === "applet" ? input.appletID : `${packageName}::${blockName}`,
      manifest: input.type === "applet" ? undefined : `${packageName}::${blockName}`,
      inputValues: input.inputValues,
      createdAt: clock.now(),
      startsAt: clock.now() + queueTime,
      runsFor: course.seconds * 1000,
      failure: course.failure,
      resultData: resultOf(packageName, blockName),
    };
  };

  /** So that the list isn't empty at first sight. */
  const pastTasks = (): StoredTask[] =>
    catalogue.slice(0, 3).map(({ name, blocks: [block] }, index) => {
      const createdAt = clock.now() - (3 - index) * 20 * 3600_000;
      return {
        ...createTask({
          type: "serverless",
          packageName: name,
          packageVersion: "latest",
          blockName: block!.name,
          inputValues: {},
        }),
        createdAt,
        startsAt: createdAt + queueTime,
        runsFor: 40_000,
        failure: index === 1 ? "The document is protected by a password" : undefined,
      };
    });

  /** Holds back what hasn't begun, or lets it go. */
  const setPaused = (request: CloudRequest, pause: boolean) => {
    const now = clock.now();
    const tasks = tasksOf(request);
    for (const [id, task] of tasks) {
      if (pause && (task.startsAt ?? 0) > now) tasks.set(id, { ...task, startsAt: undefined });
      if (!pause && task.startsAt === undefined) tasks.set(id, { ...task, startsAt: now + queueTime });
    }
    const { uid } = signedInUser(request);
    if (pause) paused.set(uid, true);
    else paused.delete(uid);
    return { json: { success: true } };
  };

  return createRoutes("cloud-tasks", {
    "POST /v3/users/me/tasks": async (request) => {
      const tasks = tasksOf(request);
      const task = createTask(CloudTaskInput.parse(await request.json()));
      const waits = paused.has(signedInUser(request).uid);
      tasks.set(task.taskID, waits ? { ...task, startsAt: undefined } : task);
      return { json: { taskID: task.taskID } };
    },

    "GET /v3/users/me/tasks": (request) => {
      const workload = request.query.get("workload");
      const tasks = [...tasksOf(request).values()]
        .filter((task) => workload === null || task.workload === workload)
        .toReversed();
      const start = Number(request.query.get("nextToken") ?? 0);
      const end = start + tasksPerPage;
      const page: CloudTaskPage = {
        tasks: tasks.slice(start, end).map((task) => recordOf(task, clock.now())),
        nextToken: end < tasks.length ? String(end) : undefined,
      };
      return { json: page };
    },

    "GET /v3/users/me/tasks/latest": (request) => {
      const records = recordsOf(request);
      const latest = request.query.getAll("workloadIDs").flatMap((workloadID) => {
        return records.findLast((record) => record.workloadID === workloadID) ?? [];
      });
      return { json: latest };
    },

    "GET /v3/users/me/tasks/:task/result": (request, taskID) => {
      const task = tasksOf(request).get(taskID);
      if (!task) throw new HttpError(404, `There is no task ${taskID}`, "NOT_FOUND");
      const { status, progress, resultData, error } = recordOf(task, clock.now());
      return { json: { status, progress, resultData, error } satisfies CloudTaskResult };
    },

    "GET /v3/users/me/dashboard": (request) => {
      const count: CloudTaskDashboard["count"] = { queuing: 0, running: 0 };
      for (const { status } of recordsOf(request)) {
        if (status === "running") count["running"]!++;
        else if (status !== "success" && status !== "failed") count["queuing"]!++;
      }
      const isPaused = paused.has(signedInUser(request).uid);
      const dashboard: CloudTaskDashboard = { count, pause: { paused: isPaused, canResume: isPaused } };
      return { json: dashboard };
    },

    "POST /v3/users/me/pause": (request) => setPaused(request, true),
    "POST /v3/users/me/resume": (request) => setPaused(request, false),
  });
}

/** The task as it stands at this moment. */
function recordOf(task: StoredTask, now: number): CloudTaskRecord {
  const {
    taskID,
    workloadID,
    createdAt,
    manifest,
    inputValues,
    startsAt = Infinity,
    runsFor,
    failure,
  } = task;
  const record = { taskID, workloadID, createdAt, schedulerPayload: { manifest, inputValues } };
  const untilStart = startsAt - now;
  if (untilStart > 0) {
    const status = untilStart > 1000 ? "queuing" : untilStart > 500 ? "scheduling" : "scheduled";
    return { ...record, status, progress: 0 };
  }
  const endTime = startsAt + runsFor;
  if (now < endTime) {
    const progress = Math.floor((100 * -untilStart) / runsFor);
    return { ...record, status: "running", progress, startTime: startsAt };
  }
  const ended = { ...record, startTime: startsAt, endTime };
  return failure === undefined
    ? { ...ended, status: "success", progress: 100, resultData: task.resultData }
    : { ...ended, status: "failed", error: failure, failedMessage: failure };
}
