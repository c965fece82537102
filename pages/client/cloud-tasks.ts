import {
  anythingOf,
  booleanOf,
  entriesReader,
  listReader,
  needed,
  numberOf,
  otherwise,
  type Read,
  recordReader,
  tableReader,
  textOf,
  timeOf,
} from "#/base/read-fields";
import { encodePathSegment } from "#/base/url-path";
import type { CloudTaskInput } from "#/contracts/cloud-tasks";
import { backendEndpoints } from "./endpoints";
import { fetchDone, fetchJson } from "./request";

// The service that runs blocks on the cloud, asked as the signed-in user.

const result = {
  /** "queuing", "scheduling", "scheduled", "running", "success" or "failed". */
  status: otherwise(textOf, ""),
  /** From 0 to 100. */
  progress: numberOf,
  /** By output of the block, once it has succeeded. */
  resultData: anythingOf,
  /** Once it has failed. */
  error: textOf,
};

/** What became of a task. */
export type CloudTaskResult = Read<typeof readResult>;
const readResult = recordReader({ ...result, status: needed(textOf) });

/** Times are milliseconds since the epoch. A list of tasks doesn't tell what came of them. */
export type CloudTaskRecord = Read<typeof readTask>;
const readTask = recordReader({
  ...result,
  taskID: needed(textOf),
  /** What the task runs; of an applet's task the applet's id. */
  workloadID: otherwise(textOf, ""),
  createdAt: timeOf,
  /** Absent until it begins, and until it ends. */
  startTime: timeOf,
  endTime: timeOf,
  failedMessage: textOf,
  schedulerPayload: otherwise(
    recordReader({
      /** The block, as "<package>::<block>". */
      manifest: textOf,
      inputValues: anythingOf,
    }),
    {},
  ),
});

/** What the user's queue holds. */
type CloudTaskDashboard = Read<typeof readDashboard>;
const readDashboard = recordReader({
  /** Numbers of tasks, under any keys. */
  count: otherwise(tableReader(numberOf), {}),
  pause: otherwise(recordReader({ paused: otherwise(booleanOf, false) }), { paused: false }),
});

function urlOf(path: string): string {
  return `${backendEndpoints.cloudTaskURL}/v3/users/me/${path}`;
}

/** Starts an applet, a block of a project or a block of a package. Answers the new task's id. */
export async function createCloudTask(input: CloudTaskInput): Promise<string> {
  const body = JSON.stringify({ inputValues: {}, ...input });
  const { taskID } = await fetchJson(urlOf("tasks"), recordReader({ taskID: needed(textOf) }), {
    method: "POST",
    body,
  });
  return taskID;
}

/** The last task of each of these workloads, by workload. */
export async function getLatestTasks(
  workloadIds: readonly string[],
): Promise<ReadonlyMap<string, CloudTaskRecord>> {
  const ids = workloadIds.length > 0 ? workloadIds : [""];
  const query = new URLSearchParams(ids.map((id) => ["workloadIDs", id]));
  const tasks = await fetchJson(urlOf(`tasks/latest?${query}`), listReader(readTask));
  return new Map(tasks.map((task) => [task.workloadID, task]));
}

export function getTaskResult(taskId: string, signal?: AbortSignal): Promise<CloudTaskResult> {
  return fetchJson(urlOf(`tasks/${encodePathSegment(taskId)}/result`), readResult, { signal });
}

/** The page that shows what a task has logged. */
export function taskLogsUrl(taskId: string): string {
  return `${backendEndpoints.consoleURL}/cloud-function/task-logs/${encodePathSegment(taskId)}`;
}

/** The newest tasks that ran blocks of packages. */
export async function listServerlessTasks(): Promise<readonly CloudTaskRecord[]> {
  const page = recordReader({ tasks: entriesReader(readTask) });
  return (await fetchJson(urlOf("tasks?workload=serverless"), page)).tasks;
}

/** How many tasks there are, and whether the queue is paused. */
export function getTaskDashboard(): Promise<CloudTaskDashboard> {
  return fetchJson(urlOf("dashboard"), readDashboard);
}

export function countDashboardTasks({ count }: CloudTaskDashboard): number {
  return Object.values(count).reduce((sum, number) => sum + number, 0);
}

/** Pauses the user's queue of tasks, or lets it go on. */
export async function setTaskQueuePaused(isPaused: boolean): Promise<void> {
  await fetchDone(urlOf(isPaused ? "pause" : "resume"), { method: "POST" });
}

/** Also true for a status that this client doesn't know. */
export function isTaskUnfinished({ status }: Pick<CloudTaskResult, "status">): boolean {
  return status !== "success" && status !== "failed";
}
