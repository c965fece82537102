import { isRecent } from "#/base/is-recent";
import { oncePerObject } from "#/base/once-per-object";
import type { TurnNews } from "../../transport/chat-backend";
import { isEnd, isFinished, isLocalMessage } from "../../transport/plain-message";
import type { AssistantMessage, ChatMessage, LivePart } from "./chat-message";

/** What is known of the answer to a user's message, besides the messages themselves. */
export interface Turn {
  readonly userMessageId: string;
  /**
   * The request that asks for the answer: "open" until the service has answered or refused it, "cutOff" when it failed
   * through the connection or its deadline alone, so that the service may go on. "none" when this page has made none.
   */
  readonly request: "none" | "open" | "answered" | "refused" | "cutOff";
  /** The service has said that it is over. */
  readonly isCompleted?: boolean;
  /** The user has stopped it: "asked" waits for the service to end it, "here" did so while the service couldn't hear of it. */
  readonly stopped?: "asked" | "here";
  /** The service had the message before it was asked for this answer. */
  readonly isRepeated?: boolean;
  /** A finished reply that stands there until a new one takes its place. */
  readonly formerReplyId?: string;
  /** When something of the turn last came. */
  readonly heardAt: number;
}

/** "failed": it is over, there is no whole answer, and nothing in the answer says why. */
export type TurnState = "running" | "ended" | "failed";

/** How long a turn that nobody vouches for may be silent. */
const longestSilenceMs = 180_000;

/** Decides whether a turn is running. Whoever wants to know asks this, directly or through what is made of it. */
export function turnState(turn: Turn, messages: readonly ChatMessage[], now: number): TurnState {
  const { request } = turn;
  if (turn.stopped === "here" || request === "answered") return "ended";
  const parts = partsOfAnswer(turn, messages);
  const end = parts.find(isEnd);
  if (end) {
    return request === "refused" && end.reason === "error" && !end.errorText ? "failed" : "ended";
  }
  if (request === "refused") return isFinished(parts) ? "ended" : "failed";
  if (turn.isCompleted) return "ended";
  if (request === "open") return "running";
  // After an error the reply may still tell its end, but there is nothing to wait for.
  if (isFinished(parts)) return "ended";
  if (isRecent(turn.heardAt, longestSilenceMs, now)) return "running";
  return request === "cutOff" ? "failed" : "ended";
}

/** What a turn becomes when the service has told how far it is with the conversation. */
export function hearNews(turn: Turn, news: TurnNews, now: number): Turn {
  // The request may leave after the news, and will be answered or cut off.
  if (turn.request === "open") return turn;
  const { streamState, activeUserMessageId, lastCompletedUserMessageId } = news;
  const isActive = streamState === "active";
  const named = isActive ? activeUserMessageId : lastCompletedUserMessageId;
  if (named === undefined || named === turn.userMessageId) {
    return { ...turn, isCompleted: streamState === "completed", heardAt: isActive ? now : turn.heardAt };
  }
  // While another message is answered, nothing more will come for this one.
  return { ...turn, isCompleted: false, heardAt: isActive ? -Infinity : turn.heardAt };
}

/** Tells whether a request that was cut off has never reached the service, which has told all that it knows. */
export function isUntaken(turn: Turn, messages: readonly ChatMessage[], news: TurnNews): boolean {
  const { userMessageId, request, isRepeated, formerReplyId } = turn;
  const question = messages.find(({ id }) => id === userMessageId);
  if (!question || request !== "cutOff" || news.activeUserMessageId === userMessageId) return false;
  if (!isRepeated && news.lastCompletedUserMessageId === userMessageId) return false;
  // The former reply gives way to a new one as soon as the service begins with it.
  return isRepeated ? lastReplyTo(userMessageId, messages)?.id === formerReplyId : isLocalMessage(question);
}

function partsOfAnswer(turn: Turn, messages: readonly ChatMessage[]): readonly LivePart[] {
  const reply = lastReplyTo(turn.userMessageId, messages);
  return reply && reply.id !== turn.formerReplyId ? reply.parts$.peek() : [];
}

/** What stands last of each turn, by its question: thousands of turns may ask for theirs at once. */
const lastOfTurns = oncePerObject((messages: readonly ChatMessage[]) => {
  const ofTurns = messages.filter((message) => message.role === "user" || !isLocalMessage(message));
  return new Map(
    ofTurns.map((message) => [message.role === "user" ? message.id : message.userMessageId, message]),
  );
});

export function lastReplyTo(
  userMessageId: string,
  messages: readonly ChatMessage[],
): AssistantMessage | undefined {
  const last = lastOfTurns(messages).get(userMessageId);
  return last?.role === "assistant" ? last : undefined;
}
