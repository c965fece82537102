/*
 * Reads a tool call as a list of image results and shows what they come to. Pictures and places
 * for awaited ones go to ChatPictures; only when there are neither does a failure notice with a
 * retry button appear.
 */
import { Button } from "#/pages/kit/button";
import { Note } from "#/pages/kit/note";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import {
  interpretConnectorImageToolCall,
  isKnownConnectorImageFailure,
} from "../data/conversations/messages/connector-images";
import { getImageBatchItems } from "../data/conversations/messages/image-batch";
import { isPendingTask } from "../data/conversations/messages/image-task";
import type { ToolCallBubble } from "./bubble";
import { ChatPictures } from "./chat-pictures";
import { useMessageContext } from "./message-context";

/** Pictures that a tool makes: their places while it works, then themselves, or why there are none. */
export function ImageCall({ bubble }: { readonly bubble: ToolCallBubble }) {
  const results = resultsOf(bubble);
  const pictures = results.flatMap(({ imagePreviews }) => imagePreviews);
  const awaited = results.filter(({ status }) => isPendingTask(status)).length;
  // One result with two pictures, one pending and one failed give 2 + 1 = 3, so the failure stays
  // unmentioned.
  if (pictures.length + awaited > 0) {
    return <ChatPictures pictures={pictures} awaited={awaited} testId="connector-result-image" />;
  }
  // The error of the call itself goes before those of its results, of which the first with a text
  // counts.
  const errorText =
    bubble.errorText ?? results.find(({ resultErrorText }) => resultErrorText)?.resultErrorText;
  return <Failure errorText={errorText} userMessageId={bubble.userMessageId} />;
}

/**
 * A batch gives one result for each of its items. Any other call is interpreted as a single one,
 * and gives an empty list when that yields nothing, which ends in the failure notice.
 */
function resultsOf({ call, status, errorText }: ToolCallBubble) {
  const items = getImageBatchItems(call);
  if (items.length > 0) return items.map(({ result }) => result);
  // The renamed fields come after the spread, so they win over fields of the same name in the
  // call.
  const shown = {
    ...call,
    toolCallId: call.id,
    displayStatus: status,
    ...(errorText && { runtimeError: errorText }),
  };
  return [interpretConnectorImageToolCall(shown)?.result].filter((result) => result !== undefined);
}

interface FailureProps {
  readonly errorText: string | undefined;
  readonly userMessageId: string;
}

function Failure({ errorText, userMessageId }: FailureProps) {
  const t = useTranslate();
  const { isRunning$, retryImages } = useMessageContext();
  const isRunning = useValue(isRunning$);
  // No text, an empty one and a known failure all get the general message.
  const isUnclear = !errorText || isKnownConnectorImageFailure(errorText);
  return (
    <Note
      tone="warning"
      action={
        <Button small disabled={isRunning} onClick={() => retryImages(userMessageId)}>
          {t("chat.connectorAsyncAction.retryImageGeneration")}
        </Button>
      }
    >
      {isUnclear ? t("chat.connectorAsyncAction.finalFailureMessage") : errorText}
    </Note>
  );
}
