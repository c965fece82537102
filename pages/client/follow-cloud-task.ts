import { poll, type PollOptions } from "#/base/poll";
import { type CloudTaskResult, getTaskResult, isTaskUnfinished } from "./cloud-tasks";
import { mayPass } from "./request";
import { RequestError } from "./request-error";

interface FollowOptions extends Partial<Omit<PollOptions<CloudTaskResult>, "isLast">> {
  /** By default also a status that this client doesn't know goes on. */
  readonly isUnfinished?: (result: CloudTaskResult) => boolean;
}

/**
 * Asks for a task's result until it has ended, however it has. Neither a service that can't be reached for a while nor the
 * end of the user's session ends the task, so by default they don't end this either.
 */
export function followCloudTask(
  taskId: string,
  { isUnfinished = isTaskUnfinished, ...options }: FollowOptions = {},
): Promise<CloudTaskResult> {
  return poll((signal) => getTaskResult(taskId, signal), {
    pauseMs: 3000,
    retryable: (error) => mayPass(error) || (error instanceof RequestError && error.status === 401),
    ...options,
    isLast: (result) => !isUnfinished(result),
  });
}
