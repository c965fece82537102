import { isDefined } from "#/base/is-defined";
import { fieldsOf, textOf } from "#/base/read-fields";
import type { GeneratedImage } from "./generated-images";

// Images are made by tasks of their own: one tool call submits a task, and later parts, or a second call that waits,
// tell how it stands.

export type ImageTaskStatus = "created" | "running" | "success" | "failed";

export interface ConnectorImageResult {
  readonly status: ImageTaskStatus;
  readonly imagePreviews: readonly GeneratedImage[];
  readonly resultErrorText?: string | undefined;
}

const taskStatuses: ReadonlyMap<unknown, ImageTaskStatus> = new Map([
  ["created", "created"],
  ["submitted", "created"],
  ["running", "running"],
  ["succeeded", "success"],
  ["failed", "failed"],
  ["expired", "failed"],
]);

export function normalizeImageTaskStatus(task: unknown): ImageTaskStatus | undefined {
  return taskStatuses.get(fieldsOf(task).status);
}

export function isPendingTask(status: ImageTaskStatus | undefined): boolean {
  return status === "created" || status === "running";
}

/** Why a task has failed, as its output tells. */
export function imageTaskErrorText(output: unknown): string | undefined {
  const { message, error } = fieldsOf(output);
  return [message, error, fieldsOf(error).message].map(textOf).find(isDefined);
}
