import type { Readable } from "#/base/cell";
import type { TodoItem } from "#/contracts/chat-data/part";
import type { AssistantMessage, ChatMessage } from "../data/messages/chat-message";
import { imagesOf } from "./later-images";
import type { LaterImages } from "./superseded-images";

/** What the bubbles of a message depend on besides the message itself. */
export interface MessagePlace {
  /** The message before it is a reply, too. */
  readonly followsReply: boolean;
  /** No other message follows. */
  readonly isLast: boolean;
  /** It belongs to the turn that is being answered. */
  readonly isAnswered: boolean;
  /** What later replies to the same question have done for its images. */
  readonly laterImages: LaterImages | undefined;
  /** The conversation's todo list, in the newest turn, to which it belongs. */
  readonly todoList$: Readable<readonly TodoItem[]> | undefined;
}

/** Finds the place of every message, given the user's message that is being answered. */
export function findPlaces(
  messages: readonly ChatMessage[],
  answering: string | undefined,
  todoList$: Readable<readonly TodoItem[]>,
): readonly MessagePlace[] {
  const places: MessagePlace[] = [];
  /** By the question that they answer, as far as its turn reaches. */
  const laterReplies = new Map<string, readonly AssistantMessage[]>();
  let isNewestTurn = true;
  for (const [index, message] of [...messages.entries()].toReversed()) {
    const isLast = index === messages.length - 1;
    const questionId = message.role === "user" ? message.id : message.userMessageId;
    const later = laterReplies.get(questionId) ?? [];
    places.push({
      followsReply: messages[index - 1]?.role === "assistant",
      isLast,
      isAnswered: answering !== undefined && (isLast || questionId === answering),
      laterImages: message.role === "assistant" && later.length > 0 ? imagesOf(later) : undefined,
      todoList$: isNewestTurn ? todoList$ : undefined,
    });
    if (message.role === "assistant") {
      laterReplies.set(questionId, [message, ...later]);
      continue;
    }
    isNewestTurn = false;
    laterReplies.clear();
    // Another try for the images of a question belongs to the turn of that question.
    const { retryKind, retryOfUserMessageId = "" } = message.metadata;
    if (retryKind === "image-generation" && retryOfUserMessageId)
      laterReplies.set(retryOfUserMessageId, later);
  }
  return places.reverse();
}
