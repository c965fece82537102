import { poll, type PollOptions } from "#/base/poll";
import type { CloudTaskResult } from "#/contracts/cloud-tasks";
import { getTaskResult, isTaskUnfinished } from "./cloud-tasks";
import { mayPass } from "./request";

interface FollowOptions extends Partial<Omit<PollOptions<CloudTaskResult>, "isLast">> {
  /** By default also a status that this client doesn't know goes on. */
  readonly isUnfinished?: (result: CloudTaskResult) => boolean;
}

/**
 * Asks for a task's result until it has ended, however it has. A service that can't be reached for a while doesn't end
 * the task, so by default it doesn't end this either.
 */
export function followCloudTask(
  taskId: string,
  { isUnfinished = isTaskUnfinished, ...options }: FollowOptions = {},
): Promise<CloudTaskResult> {
  return poll((signal) => getTaskResult(taskId, signal), {
    pauseMs: 3000,
    retryable: mayPass,
    ...options,
    isLast: (result) => !isUnfinished(result),
  });
}
