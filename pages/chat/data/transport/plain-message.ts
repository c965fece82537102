import type { ChatMessageRecord } from "#/pages/client/records/message";
import type { ChatPart, ChatPartKind, ChatPartOf } from "#/pages/client/records/part";
import type { PartDelta, WireChatMessage } from "./stream-events";

/** A message as a plain record: what is compared, merged and sent. */
export type PlainChatMessage = WireChatMessage & { readonly parts: readonly ChatPart[] };

/** Parts of these kinds grow and change under their id. Any other part stands as it came. */
const keyedKinds: ReadonlySet<ChatPartKind> = new Set<ChatPartKind>([
  "text",
  "thinking",
  "tool-call",
  "request",
  "todo-list",
  "deep-research-part",
  "deep-research-start",
  "deep-research-complete",
  "sub-task-start",
  "sub-task-complete",
]);

/** What updates of a part find it by; nothing for a part that never changes. */
export function partKey(part: ChatPart): string | undefined {
  return "id" in part && typeof part.id === "string" && keyedKinds.has(part.kind)
    ? `${part.kind}:${part.id}`
    : undefined;
}

/** The key of the part that a delta lengthens. */
export function deltaKey({ kind, partId }: PartDelta): string {
  return `${kind}:${partId}`;
}

/** The end that a reply tells itself. The end of a sub-agent's task, which names the agent, is another matter. */
export function isEnd(part: ChatPart): part is ChatPartOf<"complete"> {
  return part.kind === "complete" && !part.agentId;
}

/** After an error nothing more comes but, perhaps, the end. */
export function isFinished(parts: readonly ChatPart[]): boolean {
  return parts.some((part) => isEnd(part) || (part.kind === "error" && !part.agentId));
}

export interface AnyMessage {
  readonly id: string;
  readonly role: "user" | "assistant";
  readonly userMessageId?: string;
  readonly metadata?: { readonly turnId?: number };
}

/**
 * Only this client has the message: a question that the service doesn't know or hasn't sent back yet, or the reason why
 * one has no answer.
 */
export function isLocalMessage({ id, role, userMessageId, metadata }: AnyMessage): boolean {
  return role === "user" ? (metadata?.turnId ?? -1) < 0 : id === localErrorId(userMessageId ?? "");
}

export function localErrorId(userMessageId: string): string {
  return `${userMessageId}-error`;
}

/** Takes a message away and all after it, but for what the service doesn't know. */
export function clearFrom<Message extends AnyMessage>(
  messages: readonly Message[],
  fromId: string,
): readonly Message[] {
  const first = messages.findIndex(({ id }) => id === fromId);
  if (first < 0) return messages;
  const rest = messages.slice(first).filter((message) => message.role === "user" && isLocalMessage(message));
  const reasons = new Set(rest.map(({ id }) => localErrorId(id)));
  return messages.filter(
    (message, index) => index < first || rest.includes(message) || reasons.has(message.id),
  );
}

/** The service has taken in others before a question that was written here, so the question moves behind them. */
export function isOvertaken<Message extends AnyMessage>(
  question: Message,
  messages: readonly Message[],
): boolean {
  return isLocalMessage(question) && !messages.slice(messages.indexOf(question) + 1).every(isLocalMessage);
}

/** A stored message. A reply that names no question gets the conversation's id in its place. */
export function toPlainMessage(record: ChatMessageRecord): PlainChatMessage {
  const { messageId: id, role, parts, metadata } = record;
  if (role === "user") {
    const turnId = metadata?.turnId;
    return { id, role, metadata: { turnId: typeof turnId === "number" ? turnId : -1 }, parts };
  }
  const asked = metadata?.userMessageId;
  return {
    id,
    role,
    userMessageId: typeof asked === "string" && asked ? asked : record.conversationId,
    parts,
  };
}
