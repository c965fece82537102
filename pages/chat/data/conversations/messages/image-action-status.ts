import type { ImageActionCall } from "./image-call";
import { type ImageTaskStatus, isPendingTask } from "./image-task";

interface ShownCall {
  /** "running", "error", "aborted", or another word for a call that has ended. */
  readonly status: string;
  readonly errorText?: string | undefined;
}

/** How the task of an image action stands, given how its call is shown. */
export function imageActionStatus(call: ImageActionCall, shown: ShownCall): ImageTaskStatus {
  const { images, taskStatus: task, hasTaskFailed } = call;
  if (images.length > 0 || task === "success") return "success";
  if (shown.status === "running") {
    // A question for the task that failed says nothing of the task itself.
    return task === undefined || (task === "failed" && !hasTaskFailed) ? "running" : task;
  }
  const hasFailed = shown.status === "error" || shown.status === "aborted";
  if (task && isPendingTask(task) && shown.status === "error" && !shown.errorText) return task;
  return hasFailed ? "failed" : (task ?? "success");
}
