import { isRecord } from "#/base/is-record";
import { fieldsOf, listOf, textOf } from "#/base/read-fields";
import { extractImagePreviews, type GeneratedImage, mostImages } from "./generated-images";
import { toSubmitActionId } from "./image-actions";
import {
  type ConnectorImageResult,
  imageTaskErrorText,
  type ImageTaskStatus,
  normalizeImageTaskStatus,
} from "./image-task";
import { type ToolCall, unwrapToolOutput } from "./tool-output";

/** One image task of a call that submits several at once. */
export interface ImageBatchItem {
  readonly key: string;
  readonly title?: string;
  /** The submit action. */
  readonly actionId: string;
  readonly result: ConnectorImageResult;
  readonly errorText?: string;
}

/** The action of all tasks that don't name their own; nothing for any other call. */
export function batchActionId({ toolName, input }: ToolCall): string | undefined {
  return toolName === "image_generation_submit_batch"
    ? toSubmitActionId(fieldsOf(input).actionId)
    : undefined;
}

interface ImageBatch {
  /** As far as they are known. */
  readonly items: readonly ImageBatchItem[];
  /** The service has told of the single tasks. */
  readonly isAnswered: boolean;
}

export function readBatch(call: ToolCall, batchAction: string): ImageBatch {
  const answered = listOf(fieldsOf(unwrapToolOutput(call.output)).items).slice(0, mostImages);
  let room = mostImages;
  const items = batchRecords(call, answered).flatMap((item, position) => {
    const actionId = isRecord(item) && toSubmitActionId(item.actionId ?? batchAction);
    if (!actionId) return [];
    const output = unwrapToolOutput(item.output) ?? item.task;
    // Each that is finished shows one at least.
    const imagePreviews = extractImagePreviews(output, Math.max(room, 1));
    room -= imagePreviews.length;
    const index = indexOf(item, position);
    const taskId = textOf(fieldsOf(output).taskId) ?? textOf(fieldsOf(item.task).taskId);
    const { title, error } = item;
    return {
      key: taskId === undefined ? `${index}` : `${index}:${taskId}`,
      ...(typeof title === "string" && { title }),
      actionId,
      result: {
        status: statusOf(item, output, imagePreviews),
        imagePreviews,
        resultErrorText: imageTaskErrorText(output),
      },
      ...(typeof error === "string" && { errorText: error }),
    };
  });
  return { items, isAnswered: answered.length > 0 };
}

function statusOf(
  item: Readonly<Record<string, unknown>>,
  output: unknown,
  images: readonly GeneratedImage[],
): ImageTaskStatus {
  if (images.length > 0) return "success";
  if (item.status === "failed") return "failed";
  return normalizeImageTaskStatus(output) ?? normalizeImageTaskStatus(item.task) ?? "created";
}

/** What was asked for, as running tasks, and in the place of each what the output tells of it. */
function batchRecords({ input }: ToolCall, answered: readonly unknown[]): unknown[] {
  const records: unknown[] = listOf(fieldsOf(input).items)
    .slice(0, mostImages)
    .map((item) => (isRecord(item) ? { ...item, output: { status: "running" } } : item));
  const asked = records.length;
  answered.forEach((item, position) => {
    const place = indexOf(item, position);
    if (Number.isInteger(place) && place >= 0 && place < asked) records[place] = item;
    else records.push(item);
  });
  return records;
}

/** The task's number in the batch, by which its output may come in any order. */
function indexOf(item: unknown, position: number): number {
  const { index } = fieldsOf(item);
  return typeof index === "number" && Number.isFinite(index) ? index : position;
}
