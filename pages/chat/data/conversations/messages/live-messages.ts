import { attempt } from "#/base/attempt";
import { firstByKey } from "#/base/first-by-key";
import { oncePerObject } from "#/base/once-per-object";
import type { ReactiveList } from "#/base/reactive-list";
import type { ChatPart } from "#/pages/client/records/part";
import type { ConversationEvent, ConversationSnapshot } from "../../transport/chat-backend";
import { clearFrom, deltaKey, isFinished, partKey } from "../../transport/plain-message";
import type { StreamedEvent } from "../../transport/stream-events";
import {
  changeMessages,
  isDelta,
  longer,
  messageAfter,
  type MessageNews,
  messageWithId,
} from "../fold-events";
import { mergeConversation } from "../merge-conversation";
import { type ChatMessage, type LivePart, toLiveMessage, toPlainChatMessage } from "./chat-message";
import { imageOutcome } from "./image-call";
import { normalizeMessageOrder } from "./message-order";

// What happens to a conversation, done to its live messages. The rules are those of the plain records; here they touch
// only what changes, so that a long conversation costs no more than a short one.

type Messages = ReactiveList<ChatMessage>;
type EventOf<Kind extends StreamedEvent["kind"]> = Extract<StreamedEvent, { kind: Kind }>;

/** What deltas look up in a reply. */
const indexOf = oncePerObject((parts: readonly LivePart[]) => ({
  hasEnded: isFinished(parts),
  partsByKey: firstByKey(parts, partKey),
}));

export function findMessage(messages: Messages, messageId: string): ChatMessage | undefined {
  return messageWithId(messages.peek(), messageId);
}

/** Takes what a run of events tells of messages: whole ones, parts of replies, and text for these. */
export function applyRun(messages: Messages, run: readonly ConversationEvent[]): void {
  const present = messages.peek();
  const changed = changeMessages(present, run, (former, news) => {
    let message = former;
    // One message that can't be read mustn't take the others away.
    attempt("[ChatContainerStore] a message was not changed", () => (message = change(former, news)));
    return message;
  });
  if (changed !== present) messages.replace(normalizeMessageOrder(run[0]!.conversationId, changed));
}

function change(former: ChatMessage | undefined, news: readonly MessageNews[]): ChatMessage | undefined {
  if (news.every(isDelta)) {
    for (const event of news) applyDelta(former, event);
    return former;
  }
  const plain = messageAfter(former && toPlainChatMessage(former), news, {
    isDelivery: isLateImage,
    lengthen,
  });
  return plain && toLiveMessage(plain, former);
}

/** Adds text to a part. Text for a part that hasn't come is dropped: the whole part follows at its end. */
function applyDelta(message: ChatMessage | undefined, { data }: EventOf<"delta">): void {
  if (message?.role !== "assistant") return;
  const { hasEnded, partsByKey } = indexOf(message.parts$.peek());
  const part = partsByKey.get(deltaKey(data));
  if (!hasEnded && part) lengthen(part, data.delta);
}

function lengthen(part: ChatPart | LivePart, more: string): ChatPart {
  if (!("text$" in part)) return longer(part, more);
  part.text$.set(part.text$.peek() + more);
  return part;
}

export function clearMessages(messages: Messages, { data }: EventOf<"clearMessages">): void {
  messages.replace(clearFrom(messages.peek(), data.fromMessageId));
}

/** Brings the messages to what is stored. Whatever is the same already stays the same object. */
export function applySnapshot(messages: Messages, snapshot: ConversationSnapshot): void {
  const present = new Map(messages.peek().map((message) => [toPlainChatMessage(message), message]));
  const presentById = new Map(messages.peek().map((message) => [message.id, message]));
  const merged = mergeConversation([...present.keys()], snapshot, { isDelivery: hasImages });
  messages.replace(
    normalizeMessageOrder(snapshot.detail.conversation.conversationId, merged).map(
      (plain) => present.get(plain) ?? toLiveMessage(plain, presentById.get(plain.id)),
    ),
  );
}

function hasImages(part: ChatPart): boolean {
  return part.kind === "tool-call" && imageOutcome(part) === "delivered";
}

/** Images may still come after the end of their reply, and so may the news that there are none. */
function isLateImage(part: ChatPart, reply: readonly ChatPart[]): boolean {
  return (
    hasImages(part) || (part.kind === "tool-call" && imageOutcome(part) === "ended" && !reply.some(hasImages))
  );
}
