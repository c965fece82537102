import type { ImageCall } from "./image-call";
import { isPendingTask } from "./image-task";
import { hasWordsInLine } from "./words-in-line";

/** Failures for which the user gets one plain text in the place of the tool's own. */
const knownFailure =
  /AIHandledError|readEnvelope|invalid_input|input:\s*must be object|Connector action execution failed|400 Bad Request|公开可访问|文件\s*ID|not publicly accessible|file\s*id/i;
const knownLines: readonly (readonly RegExp[])[] = [
  [/图片\s*URL|图片链接|外部服务/i, /无法/, /访问/],
  [/external service/i, /access/i],
];

export function isKnownConnectorImageFailure(errorText: string | undefined): boolean {
  return !!errorText && (knownFailure.test(errorText) || hasWordsInLine(errorText, knownLines));
}

interface TurnFlags {
  readonly isConversationRunning: boolean;
  readonly isMessageComplete: boolean;
}

/** A failed call is still shown as running while another attempt may come, or when its images have come all the same. */
export function shouldShowImageToolCallAsRunning(
  call: ImageCall | undefined,
  errorText: string | undefined,
  { isConversationRunning, isMessageComplete }: TurnFlags,
): boolean {
  if (!call || call.kind === "wait" || !isKnownConnectorImageFailure(errorText)) return false;
  const isGoingOn =
    call.kind === "action"
      ? isPendingTask(call.taskStatus)
      : call.isAnswered && call.items.some(({ result }) => isPendingTask(result.status));
  return call.images.length > 0 || isGoingOn || isConversationRunning || !isMessageComplete;
}
