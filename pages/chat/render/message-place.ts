import { sameItems } from "#/base/equality";
import type { AssistantMessage, ChatMessage } from "../data/conversations/messages/chat-message";

/** What the bubbles of a message depend on besides the message itself. */
export interface MessagePlace {
  /** The message before it is a reply, too. */
  readonly followsReply: boolean;
  /** No other message follows. */
  readonly isLast: boolean;
  /** It belongs to the newest turn, as the conversation's todo list does. */
  readonly isNewestTurn: boolean;
  /** It belongs to the turn that is being answered. */
  readonly isAnswered: boolean;
  /** What else has answered the same question after it: the next few. */
  readonly laterReplies: readonly AssistantMessage[];
}

const none: readonly AssistantMessage[] = [];

/** Nobody tries more often for the images of a question, but thousands of replies may name the same one. */
const mostLaterReplies = 50;

/** Finds the place of every message, given the user's message that is being answered. */
export function findPlaces(
  messages: readonly ChatMessage[],
  answering: string | undefined,
): readonly MessagePlace[] {
  const places: MessagePlace[] = [];
  let isNewestTurn = true;
  /** What has been passed of a turn, from its last reply on, and the question that it answers. */
  let laterReplies = none;
  let question: string | undefined;
  for (let index = messages.length - 1; index >= 0; index--) {
    const message = messages[index]!;
    const isLast = index === messages.length - 1;
    const ownQuestion = message.role === "user" ? message.id : message.userMessageId;
    if (ownQuestion !== question) laterReplies = none;
    places.push({
      followsReply: messages[index - 1]?.role === "assistant",
      isLast,
      isNewestTurn,
      isAnswered: answering !== undefined && (isLast || ownQuestion === answering),
      laterReplies,
    });
    if (message.role === "assistant") {
      question = ownQuestion;
      laterReplies = [message, ...laterReplies.slice(0, mostLaterReplies - 1)];
    } else {
      isNewestTurn = false;
      // Another try for the images of a question belongs to the turn of that question.
      const { retryKind, retryOfUserMessageId } = message.metadata;
      question = retryKind === "image-generation" ? retryOfUserMessageId : undefined;
    }
  }
  return places.reverse();
}

export function isSamePlace(a: MessagePlace, b: MessagePlace): boolean {
  return (
    a.followsReply === b.followsReply &&
    a.isLast === b.isLast &&
    a.isNewestTurn === b.isNewestTurn &&
    a.isAnswered === b.isAnswered &&
    sameItems(a.laterReplies, b.laterReplies)
  );
}
