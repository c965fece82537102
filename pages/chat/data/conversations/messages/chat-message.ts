import { cell, type Writable } from "#/base/cell";
import { ReactiveList } from "#/base/reactive-list";
import type { ChatPart, ChatPartOf } from "#/pages/client/records/part";
import type { PlainChatMessage } from "../../transport/plain-message";

/**
 * A part whose text arrives token by token. Meanwhile it stays the same object in the same list: only those who follow
 * `text$` hear of a token. `text` is always the newest text.
 *
 */
type GrowingPart = ChatPartOf<"text" | "thinking"> & { readonly text$: Writable<string> };

/** One piece of a message. `kind` decides what else it holds. But for a growing text it never changes in place. */
export type LivePart = Exclude<ChatPart, { kind: "text" | "thinking" }> | GrowingPart;

interface LiveMessage {
  readonly id: string;
  /** Tells of parts that come, change or go, not of the tokens within one. The list is the same for the message's life. */
  readonly parts$: ReactiveList<LivePart>;
}

export interface UserMessage extends LiveMessage {
  readonly role: "user";
  readonly metadata: {
    /** Below 0 until the service has counted the message. */
    readonly turnId: number;
    readonly retryOfUserMessageId?: string;
    readonly retryKind?: string;
  };
}

export interface AssistantMessage extends LiveMessage {
  readonly role: "assistant";
  /** The user's message that this one answers. */
  readonly userMessageId: string;
}

/** One message of a conversation, as the stores keep it and the views show it. */
export type ChatMessage = UserMessage | AssistantMessage;

/** Makes a message live, or brings the live one up to date, so that what hasn't changed stays the same object. */
export function toLiveMessage(message: PlainChatMessage, former?: ChatMessage): ChatMessage {
  const parts = message.parts.map(toLivePart);
  const { parts$ = new ReactiveList(parts) } = former ?? {};
  parts$.replace(parts);
  const { id } = message;
  if (message.role === "assistant") {
    const reply = former?.role === "assistant" ? former : undefined;
    // A reply that is told anew may leave out what it answers.
    const { userMessageId = reply?.userMessageId ?? "" } = message;
    return reply?.userMessageId === userMessageId ? reply : { id, role: "assistant", userMessageId, parts$ };
  }
  const known = former?.role === "user" ? former : undefined;
  // The service doesn't send back what marks a retry.
  const metadata = { turnId: -1, ...known?.metadata, ...message.metadata };
  return known?.metadata.turnId === metadata.turnId ? known : { id, role: "user", metadata, parts$ };
}

/** The message as a record of this moment, to be compared, merged or sent. */
export function toPlainChatMessage({ parts$, ...message }: ChatMessage): PlainChatMessage {
  return { ...message, parts: [...parts$.peek()] };
}

function toLivePart(part: ChatPart | LivePart): LivePart {
  if ((part.kind !== "text" && part.kind !== "thinking") || "text$" in part) return part as LivePart;
  const text$ = cell(part.text);
  return Object.defineProperties({ ...part } as GrowingPart, {
    text: { get: () => text$.value, enumerable: true },
    // Hidden, so that the part still compares, copies and prints as the plain record that it is.
    text$: { value: text$ },
  });
}
