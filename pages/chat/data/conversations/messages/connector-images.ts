import { fieldsOf, listOf, textOf } from "#/base/read-fields";
import { extractImagePreviews, type GeneratedImage } from "./generated-images";
import { getConnectorImageActionId } from "./image-actions";
import {
  getImageBatchItems,
  hasBatchOutput,
  hasImageBatchItems,
  hasPendingImageBatchItem,
  hasSucceededImageBatchItem,
  isImageBatchSubmitToolCall,
} from "./image-batch";
import {
  type ConnectorImageResult,
  type ImageTaskStatus,
  isPendingTask,
  normalizeImageTaskStatus,
  toImageResultFields,
} from "./image-task";
import { type ToolCall, unwrapToolOutput } from "./tool-output";

export interface DeliveredImages {
  readonly imagePreviews: readonly GeneratedImage[];
  readonly taskId?: string;
  /** Neighbouring results with the same key are shown as one. */
  readonly mergeKey?: string;
  readonly renderAsGallery: boolean;
}

/** A call of an image action, as its card shows it. */
export interface ConnectorImageCall {
  /** The submit action. */
  readonly actionId: string;
  readonly result: ConnectorImageResult;
  /** The same for every call that tells of one task. */
  readonly progressKey: string;
}

interface ShownToolCall extends ToolCall {
  readonly toolCallId: string;
  /** "running", "error", "aborted", or another word for a call that has ended. */
  readonly displayStatus: string;
  readonly runtimeError?: string;
}

/** How the task of a connector call stands; nothing when the call doesn't tell. */
export function resolveConnectorTaskStatus(metadata: unknown, output: unknown): ImageTaskStatus | undefined {
  const { imageGeneration, type, status } = fieldsOf(metadata);
  const told = normalizeImageTaskStatus(imageGeneration) ?? normalizeImageTaskStatus(output);
  if (told) return told;
  if (type === "connector_execute_submitted") return "created";
  if (type !== "connector_execute_poll") return undefined;
  return status === "success" || status === "failed" ? status : "running";
}

/** Nothing for a call of another tool or action. */
export function interpretConnectorImageToolCall(call: ShownToolCall): ConnectorImageCall | undefined {
  const actionId = getConnectorImageActionId(call);
  if (!actionId) return undefined;
  const output = resolveImageToolOutput(call);
  const { state } = fieldsOf(call.metadata);
  const fields = toImageResultFields(output);
  return {
    actionId,
    result: {
      status: fields.imagePreviews.length > 0 ? "success" : statusOf(call, output),
      ...(state !== undefined && { state }),
      ...fields,
    },
    progressKey: `connector-image:${taskIdOf(call, output) ?? `${call.toolCallId}:${actionId}`}`,
  };
}

function statusOf(
  { metadata, displayStatus, runtimeError }: ShownToolCall,
  output: unknown,
): ImageTaskStatus {
  const task = resolveConnectorTaskStatus(metadata, output);
  if (task === "success") return task;
  if (displayStatus === "running") {
    // A poll that failed says nothing of the task itself.
    const sources = [fieldsOf(metadata).imageGeneration, output];
    const hasFailed = sources.some((source) => normalizeImageTaskStatus(source) === "failed");
    return task === undefined || (task === "failed" && !hasFailed) ? "running" : task;
  }
  if (task && isPendingTask(task) && displayStatus === "error" && !runtimeError) return task;
  if (displayStatus === "error" || displayStatus === "aborted") return "failed";
  return task ?? "success";
}

/** The output of a connector call that tells most: its own when it holds images, else the task's. */
function resolveImageToolOutput({ output, metadata }: ToolCall): unknown {
  const own = unwrapToolOutput(output);
  if (extractImagePreviews(own).length > 0) return own;
  return fieldsOf(fieldsOf(metadata).imageGeneration).result ?? own;
}

function taskIdOf({ metadata }: ToolCall, output: unknown): string | undefined {
  return textOf(fieldsOf(output).taskId) ?? textOf(fieldsOf(fieldsOf(metadata).imageGeneration).taskId);
}

/** The finished images of a call. A batch delivers once all its tasks have ended. */
export function getDeliveredConnectorImages(call: ToolCall): DeliveredImages | undefined {
  const delivered = deliveredBy(call);
  return delivered && delivered.imagePreviews.length > 0 ? delivered : undefined;
}

function deliveredBy(call: ToolCall): DeliveredImages | undefined {
  const [first, ...more] = getImageBatchItems(call);
  if (first) {
    return {
      imagePreviews: hasPendingImageBatchItem(call)
        ? []
        : [first, ...more].flatMap(({ result }) => result.imagePreviews),
      mergeKey: first.actionId,
      renderAsGallery: false,
    };
  }
  const actionId = getConnectorImageActionId(call);
  if (actionId) {
    const output = resolveImageToolOutput(call);
    return {
      imagePreviews: extractImagePreviews(output),
      taskId: taskIdOf(call, output),
      mergeKey: actionId,
      renderAsGallery: false,
    };
  }
  if (call.toolName !== "image_generation_wait") return undefined;
  const output = unwrapToolOutput(call.output);
  const tasks = [call.input, ...listOf(fieldsOf(output).items)];
  return {
    imagePreviews: extractImagePreviews(output),
    taskId: tasks.map((task) => textOf(fieldsOf(task).taskId)).find((taskId) => taskId !== undefined),
    renderAsGallery: true,
  };
}

/** Tells whether the images of a call have come, or its tasks have ended without any. */
export function imageOutcome(call: ToolCall): "delivered" | "ended" | undefined {
  if (getDeliveredConnectorImages(call) || hasSucceededImageBatchItem(call)) return "delivered";
  if (getConnectorImageActionId(call)) {
    const status = resolveConnectorTaskStatus(call.metadata, unwrapToolOutput(call.output));
    return status === undefined || isPendingTask(status) ? undefined : "ended";
  }
  return hasImageBatchItems(call) && !hasPendingImageBatchItem(call) ? "ended" : undefined;
}

/** Failures for which the user gets one plain text in the place of the tool's own. */
const knownFailure = new RegExp(
  [
    "AIHandledError",
    "readEnvelope",
    "invalid_input",
    "input:\\s*must be object",
    "Connector action execution failed",
    "400 Bad Request",
    "图片\\s*URL.*无法.*访问",
    "图片链接.*无法.*访问",
    "外部服务.*无法.*访问",
    "公开可访问",
    "文件\\s*ID",
    "not publicly accessible",
    "external service.*access",
    "file\\s*id",
  ].join("|"),
  "i",
);

export function isKnownConnectorImageFailure(errorText: string | undefined): boolean {
  return !!errorText && knownFailure.test(errorText);
}

interface TurnFlags {
  readonly isConversationRunning: boolean;
  readonly isMessageComplete: boolean;
}

/** A failed call is still shown as running while another attempt may come, or when its images have come all the same. */
export function shouldShowImageToolCallAsRunning(
  call: ToolCall,
  errorText: string | undefined,
  { isConversationRunning, isMessageComplete }: TurnFlags,
): boolean {
  if (!isKnownConnectorImageFailure(errorText)) return false;
  const isAction = getConnectorImageActionId(call) !== undefined;
  if (!isAction && !isImageBatchSubmitToolCall(call)) return false;
  return (
    getDeliveredConnectorImages(call) !== undefined ||
    (hasPendingImageBatchItem(call) && hasBatchOutput(call)) ||
    (isAction && isPendingTask(resolveConnectorTaskStatus(call.metadata, unwrapToolOutput(call.output)))) ||
    isConversationRunning ||
    !isMessageComplete
  );
}
