import type { ConversationDetail } from "#/pages/client/records/conversation";
import type { TurnNews } from "./chat-backend";
import { isFinished } from "./plain-message";
import type { StreamedEvent } from "./stream-events";

/** A reply that the service told of. */
export interface StreamedReply {
  /** Unknown as long as nothing has come of it. */
  readonly id?: string;
  /** The message that it answers, as far as that has been told. */
  readonly userMessageId?: string;
  readonly hasEnded: boolean;
}

/** The reply that an event tells of; null when it takes messages away. */
export function replyOf(event: StreamedEvent): StreamedReply | undefined | null {
  switch (event.kind) {
    case "message": {
      const { data } = event;
      if (data.role === "user") return undefined;
      const { id, userMessageId, parts = [] } = data;
      return { id, userMessageId, hasEnded: isFinished(parts) };
    }
    case "part":
      return { id: event.data.messageId, hasEnded: isFinished([event.data.part]) };
    case "delta":
      return { id: event.data.messageId, hasEnded: false };
    case "clearMessages":
      return null;
    case "summary":
    case "historyUpdated":
      return undefined;
  }
}

export function newsOf(reply: StreamedReply | undefined): TurnNews {
  const { userMessageId } = reply ?? {};
  return reply?.hasEnded === false
    ? { streamState: "active", activeUserMessageId: userMessageId }
    : { streamState: "completed", lastCompletedUserMessageId: userMessageId };
}

/**
 * The stored form doesn't tell the end of the last reply, or the reply itself. Replies are stored now and then while they
 * are written, so that may be so even when the end has been told.
 */
export function isTurnRunning({ messages }: ConversationDetail, reply: StreamedReply | undefined): boolean {
  const last = messages.at(-1);
  const isSettled = !last || (last.role === "assistant" && isFinished(last.parts));
  return !isSettled || (reply?.hasEnded === false && last?.messageId !== reply.id);
}
