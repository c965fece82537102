import { encodePathSegment } from "#/base/url-path";
import type {
  CloudTaskDashboard,
  CloudTaskInput,
  CloudTaskPage,
  CloudTaskRecord,
  CloudTaskResult,
} from "#/contracts/cloud-tasks";
import { backendEndpoints } from "./endpoints";
import { unread } from "./records/unread";
import { fetchJson, fetchSuccess } from "./request";

// The service that runs blocks on the cloud, asked as the signed-in user.

function urlOf(path: string): string {
  return `${backendEndpoints.cloudTaskURL}/v3/users/me/${path}`;
}

/** Starts an applet, a block of a project or a block of a package. Answers the new task's id. */
export async function createCloudTask(input: CloudTaskInput): Promise<string> {
  const body = JSON.stringify({ inputValues: {}, ...input });
  const { taskID } = await fetchJson(urlOf("tasks"), unread<{ taskID: string }>, { method: "POST", body });
  return taskID;
}

/** The last task of each of these workloads, by workload. */
export async function getLatestTasks(
  workloadIds: readonly string[],
): Promise<ReadonlyMap<string, CloudTaskRecord>> {
  const ids = workloadIds.length > 0 ? workloadIds : [""];
  const query = new URLSearchParams(ids.map((id) => ["workloadIDs", id]));
  const tasks = await fetchJson(urlOf(`tasks/latest?${query}`), unread<readonly CloudTaskRecord[]>);
  return new Map(tasks.map((task) => [task.workloadID, task]));
}

export function getTaskResult(taskId: string, signal?: AbortSignal): Promise<CloudTaskResult> {
  return fetchJson(urlOf(`tasks/${encodePathSegment(taskId)}/result`), unread<CloudTaskResult>, { signal });
}

/** The page that shows what a task has logged. */
export function taskLogsUrl(taskId: string): string {
  return `${backendEndpoints.consoleURL}/cloud-function/task-logs/${encodePathSegment(taskId)}`;
}

/** The newest tasks that ran blocks of packages. */
export function listServerlessTasks(): Promise<CloudTaskPage> {
  return fetchJson(urlOf("tasks?workload=serverless"), unread<CloudTaskPage>);
}

/** How many tasks there are, and whether the queue is paused. */
export function getTaskDashboard(): Promise<CloudTaskDashboard> {
  return fetchJson(urlOf("dashboard"), unread<CloudTaskDashboard>);
}

export function countDashboardTasks({ count }: CloudTaskDashboard): number {
  return Object.values(count).reduce((sum, number) => sum + number, 0);
}

/** Pauses the user's queue of tasks, or lets it go on. */
export async function setTaskQueuePaused(isPaused: boolean): Promise<void> {
  await fetchSuccess(urlOf(isPaused ? "pause" : "resume"), { method: "POST" });
}

/** Also true for a status that this client doesn't know. */
export function isTaskUnfinished({ status }: Pick<CloudTaskResult, "status">): boolean {
  return status !== "success" && status !== "failed";
}
