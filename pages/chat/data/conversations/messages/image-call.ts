import { oncePerObject } from "#/base/once-per-object";
import { fieldsOf, listOf, textOf } from "#/base/read-fields";
import { extractImagePreviews, type GeneratedImage } from "./generated-images";
import { getConnectorImageActionId } from "./image-actions";
import { batchActionId, type ImageBatchItem, readBatch } from "./image-batch";
import { type ImageTaskStatus, isPendingTask, normalizeImageTaskStatus } from "./image-task";
import { type ToolCall, unwrapToolOutput } from "./tool-output";

/** What a tool call tells of the images that it makes, or has waited for. */
export type ImageCall = ImageActionCall | ImageBatchCall | ImageWaitCall;

interface AnyImageCall {
  /** Those that are finished. A batch delivers once all its tasks have ended. */
  readonly images: readonly GeneratedImage[];
  readonly taskId?: string | undefined;
}

/** One task, submitted by an action of a connector. */
export interface ImageActionCall extends AnyImageCall {
  readonly kind: "action";
  /** The submit action. */
  readonly actionId: string;
  /** The output that tells most: that of the call when it holds images, else that of the task. */
  readonly output: unknown;
  /** Nothing when the call doesn't tell. */
  readonly taskStatus: ImageTaskStatus | undefined;
  /** The task itself has failed, not only a question for it. */
  readonly hasTaskFailed: boolean;
}

/** Several tasks of one action. There are no items as long as nothing is known of them. */
export interface ImageBatchCall extends AnyImageCall {
  readonly kind: "batch";
  readonly actionId: string;
  readonly items: readonly ImageBatchItem[];
  /** The service has told of the single tasks. */
  readonly isAnswered: boolean;
}

interface ImageWaitCall extends AnyImageCall {
  readonly kind: "wait";
}

/** What a tool call has to do with images, if anything. */
export const imageCallOf = oncePerObject((call: ToolCall): ImageCall | undefined => {
  if (call.toolName === "image_generation_wait") return readWait(call);
  const batchAction = batchActionId(call);
  if (batchAction) {
    const { items, isAnswered } = readBatch(call, batchAction);
    const isPending = items.some(({ result }) => isPendingTask(result.status));
    const images = isPending ? [] : items.flatMap(({ result }) => result.imagePreviews);
    return { kind: "batch", actionId: batchAction, items, isAnswered, images };
  }
  const actionId = getConnectorImageActionId(call);
  return actionId ? readAction(call, actionId) : undefined;
});

function readAction({ output: told, metadata }: ToolCall, actionId: string): ImageActionCall {
  const { imageGeneration, ...about } = fieldsOf(metadata);
  const task = fieldsOf(imageGeneration);
  const own = unwrapToolOutput(told);
  const output = extractImagePreviews(own).length > 0 ? own : (task.result ?? own);
  const statuses = [task, own, output].map(normalizeImageTaskStatus);
  return {
    kind: "action",
    actionId,
    output,
    images: extractImagePreviews(output),
    taskId: textOf(fieldsOf(output).taskId) ?? textOf(task.taskId),
    taskStatus: statuses.find((status) => status !== undefined) ?? statusOfPoll(about),
    hasTaskFailed: statuses.includes("failed"),
  };
}

function statusOfPoll({ type, status }: Readonly<Record<string, unknown>>): ImageTaskStatus | undefined {
  if (type === "connector_execute_submitted") return "created";
  if (type !== "connector_execute_poll") return undefined;
  return status === "success" || status === "failed" ? status : "running";
}

function readWait({ input, output: told }: ToolCall): ImageWaitCall {
  const output = unwrapToolOutput(told);
  const tasks = [input, ...listOf(fieldsOf(output).items)];
  return {
    kind: "wait",
    images: extractImagePreviews(output),
    taskId: tasks.map((task) => textOf(fieldsOf(task).taskId)).find((taskId) => taskId !== undefined),
  };
}

/** Tells whether the images of a call have come, or its tasks have ended without any. */
export function imageOutcome(call: ToolCall): "delivered" | "ended" | undefined {
  const image = imageCallOf(call);
  if (!image) return undefined;
  if (image.images.length > 0) return "delivered";
  if (image.kind === "action") {
    return image.taskStatus === undefined || isPendingTask(image.taskStatus) ? undefined : "ended";
  }
  if (image.kind === "wait" || image.items.length === 0) return undefined;
  const { items } = image;
  if (items.some(({ result }) => result.imagePreviews.length > 0)) return "delivered";
  return items.some(({ result }) => isPendingTask(result.status)) ? undefined : "ended";
}
