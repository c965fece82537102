import { fieldsOf } from "#/base/read-fields";
import type { ChatPartOf } from "#/pages/client/records/part";
import {
  type ImageActionCall,
  type ImageBatchCall,
  type ImageCall,
  imageCallOf,
} from "../../data/conversations/messages/image-call";
import { isPendingTask } from "../../data/conversations/messages/image-task";
import { isFigureCall } from "../../data/conversations/messages/structured-output-projection-store";
import type { ToolCallBubble } from "../bubble";
import { resolveToolErrorText } from "./tool-error-text";

type ToolCallPart = ChatPartOf<"tool-call">;

/** What the rules want to know of a tool call. */
export interface ToolCallFacts {
  /** The card that shows it. */
  readonly card: ToolCallBubble["kind"] | "package";
  /** It is shown after it has ended, too. */
  readonly hasResult: boolean;
  /** It puts something to look at into the reply, or has begun to. */
  readonly isDelivery: boolean;
  readonly hasFailed: boolean;
  readonly errorText?: string;
  /** Only of a call that makes images: how far they are. "unclear" when it doesn't tell. */
  readonly imageState?: "pending" | "delivered" | "failed" | "unclear";
  /** It tries to make a new image, not to better one. */
  readonly isImageAttempt: boolean;
  /** What it tells of images, if it has to do with any. */
  readonly image?: ImageCall | undefined;
}

const known = new WeakMap<ToolCallPart, ToolCallFacts>();

/** Looks a tool call through once, whoever asks. A call never changes in place: what comes later is another object. */
export function factsOf(call: ToolCallPart): ToolCallFacts {
  let facts = known.get(call);
  if (!facts) known.set(call, (facts = findFacts(call)));
  return facts;
}

function findFacts(call: ToolCallPart): ToolCallFacts {
  const errorText = resolveToolErrorText(call.errorText, call.metadata);
  const hasFailed = call.status === "error" || errorText !== undefined;
  const image = imageCallOf(call);
  const hasImages = image !== undefined && image.images.length > 0;
  const general = { errorText, hasFailed, image };

  if (image?.kind === "action") {
    return {
      ...general,
      card: "image-action",
      hasResult: true,
      isDelivery: hasImages || isTaskUnderWay(call, image),
      imageState: hasImages ? "delivered" : taskState(call, image),
      isImageAttempt: !improvements.has(image.actionId),
    };
  }
  if (image?.kind === "batch") {
    const hasItems = image.items.length > 0;
    return {
      ...general,
      card: hasItems ? "image-batch" : "tool-call",
      hasResult: hasItems,
      isDelivery: hasItems,
      imageState: hasItems ? batchState(image) : "unclear",
      isImageAttempt: true,
    };
  }
  const isStructured = call.toolName.startsWith("structured_output");
  const isDelivery = isStructured || !!fieldsOf(call.output).__zavikExecution;
  return {
    ...general,
    card: cardOf(call),
    hasResult: isStructured || !!cloudTaskOf(call),
    isDelivery: hasImages || (call.status === "complete" && isDelivery),
    isImageAttempt: false,
  };
}

/** Image actions that change an image without making a new one. */
const improvements: ReadonlySet<string> = new Set([
  "merix-api.fal_aura_sr_submit",
  "merix-api.fal_remove_background_submit",
]);

function cardOf(call: ToolCallPart): ToolCallFacts["card"] {
  if (call.toolName === "zavik_download_package") return "package";
  if (cloudTaskOf(call)) return "cloud-task";
  return isFigureCall(call) ? "figure" : "tool-call";
}

/** A task on the cloud that a call of a block has begun, and that goes on by itself. */
interface CloudTaskExecution {
  readonly taskID: string;
  readonly packageName: string;
  readonly packageVersion: string;
  readonly blockName: string;
}

export function cloudTaskOf({ toolName, output }: ToolCallPart): CloudTaskExecution | undefined {
  const task = fieldsOf(fieldsOf(output).__zavikExecution);
  const { taskID, packageName, packageVersion, blockName } = task;
  const isTask =
    toolName === "zavik_execute_block" &&
    task.kind === "long-running-task" &&
    task.transport === "cloud-task" &&
    [taskID, packageName, packageVersion, blockName].every((field) => typeof field === "string");
  return isTask ? (task as unknown as CloudTaskExecution) : undefined;
}

function isTaskUnderWay({ status }: ToolCallPart, { taskStatus }: ImageActionCall): boolean {
  // A call that has only handed its task in leaves the rest to another one.
  return (
    status === "running" ||
    (taskStatus !== undefined && !(isPendingTask(taskStatus) && status === "complete"))
  );
}

function taskState({ status }: ToolCallPart, image: ImageActionCall): "pending" | "failed" | "unclear" {
  if (image.hasTaskFailed) return "failed";
  return status === "running" || isPendingTask(image.taskStatus) ? "pending" : "unclear";
}

function batchState({ items }: ImageBatchCall): "pending" | "delivered" | "failed" {
  if (items.some(({ result }) => result.imagePreviews.length > 0)) return "delivered";
  return items.some(({ result }) => isPendingTask(result.status)) ? "pending" : "failed";
}
