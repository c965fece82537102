import { fieldsOf, textOf } from "#/base/read-fields";
import { extractImagePreviews, type GeneratedImage } from "./generated-images";

// Images are made by tasks of their own: one tool call submits a task, and later parts, or a second call that waits,
// tell how it stands.

export type ImageTaskStatus = "created" | "running" | "success" | "failed";

export interface ConnectorImageResult {
  readonly status: ImageTaskStatus;
  readonly state?: unknown;
  readonly resultOutput?: unknown;
  readonly imagePreviews: readonly GeneratedImage[];
  readonly resultErrorText?: string;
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

/** What a task's output tells besides its status. */
export function toImageResultFields(output: unknown): Omit<ConnectorImageResult, "status" | "state"> {
  const { message, error } = fieldsOf(output);
  const texts = [message, error, fieldsOf(error).message].map(textOf);
  const resultErrorText = texts.find((text) => text !== undefined);
  return {
    ...(output !== undefined && { resultOutput: output }),
    imagePreviews: extractImagePreviews(output),
    ...(resultErrorText !== undefined && { resultErrorText }),
  };
}
