import type { ReplayedRange } from "#/contracts/chat-socket";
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
  /** What the service said of the turn after the last reconnection. */
  readonly service?: "active" | "completed";
  /** The user has stopped it: "asked" waits for the service to end it, "here" did so without a connection. */
  readonly stopped?: "asked" | "here";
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
  const { request, service } = turn;
  if (turn.stopped === "here" || request === "answered" || service === "completed") return "ended";
  const parts = partsOfAnswer(turn, messages);
  const end = parts.find(isEnd);
  if (end) {
    return request === "refused" && end.reason === "error" && !end.errorText ? "failed" : "ended";
  }
  if (request === "open") return "running";
  // After an error the reply may still tell its end, but there is nothing to wait for.
  if (isFinished(parts)) return "ended";
  if (request === "refused") return "failed";
  if (service === "active" || now - turn.heardAt < longestSilenceMs) return "running";
  return request === "cutOff" ? "failed" : "ended";
}

/** What a turn becomes when the service has told, after a reconnection, how far it is with the conversation. */
export function resumeTurn(turn: Turn, range: ReplayedRange): Turn {
  const { streamState, activeUserMessageId, lastCompletedUserMessageId } = range;
  const named = streamState === "active" ? activeUserMessageId : lastCompletedUserMessageId;
  if (named === undefined || named === turn.userMessageId) return { ...turn, service: streamState };
  // While another message is answered, nothing more will come for this one.
  const heardAt = streamState === "active" ? -Infinity : turn.heardAt;
  return { ...turn, service: undefined, heardAt };
}

function partsOfAnswer(turn: Turn, messages: readonly ChatMessage[]): readonly LivePart[] {
  const reply = lastReplyTo(turn.userMessageId, messages);
  return reply && reply.id !== turn.formerReplyId ? reply.parts$.peek() : [];
}

export function lastReplyTo(
  userMessageId: string,
  messages: readonly ChatMessage[],
): AssistantMessage | undefined {
  const last = messages.findLast(
    (message) =>
      message.id === userMessageId ||
      (message.role === "assistant" && message.userMessageId === userMessageId && !isLocalMessage(message)),
  );
  return last?.role === "assistant" ? last : undefined;
}
