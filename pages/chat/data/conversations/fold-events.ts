import { deepEqual } from "#/base/equality";
import type { ChatPart } from "#/pages/client/records/part";
import {
  clearFrom,
  deltaKey,
  isEnd,
  isFinished,
  isOvertaken,
  partKey,
  type PlainChatMessage,
} from "../transport/plain-message";
import type { PartDelta } from "../transport/stream-events";
import type { StreamedEvent } from "../transport/stream-events";

export interface FoldOptions {
  /** Tells whether a part brings finished images, which may come after the reply has ended. By default none does. */
  readonly isDelivery?: (part: ChatPart) => boolean;
}

type Messages = readonly PlainChatMessage[];
type Parts = readonly ChatPart[];

/** The messages of a conversation after one more event. */
export function applyEvent(messages: Messages, event: StreamedEvent, options: FoldOptions = {}): Messages {
  switch (event.kind) {
    case "message": {
      const message = { ...event.data, parts: event.data.parts ?? [] } as PlainChatMessage;
      const known = messages.find(({ id }) => id === message.id);
      if (!known) return [...messages, message];
      if (isOvertaken(known, messages)) return [...messages.filter((each) => each !== known), message];
      return changeMessage(messages, message.id, (former) =>
        message.role === "assistant" && !takesReset(former.parts, message.parts, options) ? former : message,
      );
    }
    case "part": {
      const { messageId, part } = event.data;
      return changeParts(messages, messageId, (parts) =>
        takesPart(parts, part, options) ? withPart(parts, part) : parts,
      );
    }
    case "delta":
      return changeParts(messages, event.data.messageId, (parts) =>
        isFinished(parts) ? parts : withText(parts, event.data, (text) => text + event.data.delta),
      );
    case "clearMessages":
      return clearFrom(messages, event.data.fromMessageId);
    case "summary":
    case "historyUpdated":
      return messages;
  }
}

/**
 * The messages of a stored conversation, brought up to now by all events since it was asked for. The stored form may
 * hold any number of them already. Whole messages and parts can be told twice, deltas can't: of a text that was begun
 * before, only what goes beyond the stored text is added.
 */
export function replayOver(
  stored: Messages,
  events: readonly StreamedEvent[],
  options?: FoldOptions,
): Messages {
  let messages = stored;
  const toldWhole = new Set<string>();
  const deltas = new Map<string, PartDelta[]>();
  for (const event of events.slice(countOutdated(stored, events))) {
    if (event.kind === "message") toldWhole.add(event.data.id);
    if (event.kind === "part") {
      const { messageId, part } = event.data;
      const key = partKey(part);
      if (key !== undefined) toldWhole.add(`${messageId} ${key}`);
      else if (!toldWhole.has(messageId) && holds(stored, messageId, part)) continue;
    }
    if (event.kind === "delta") {
      const key = `${event.data.messageId} ${deltaKey(event.data)}`;
      if (!toldWhole.has(event.data.messageId) && !toldWhole.has(key)) {
        deltas.set(key, [...(deltas.get(key) ?? []), event.data]);
        continue;
      }
    }
    messages = applyEvent(messages, event, options);
  }
  for (const [key, [first, ...more]] of deltas) {
    if (!first || toldWhole.has(first.messageId) || toldWhole.has(key)) continue;
    const added = [first, ...more].map(({ delta }) => delta);
    messages = changeParts(messages, first.messageId, (parts) =>
      withText(parts, first, (text) => text + beyond(text, added)),
    );
  }
  return messages;
}

/** Whatever was cleared by the time of storing was told before: how many events that makes. */
function countOutdated(stored: Messages, events: readonly StreamedEvent[]): number {
  const present = new Set(stored.map(({ id }) => id));
  return (
    events.findLastIndex((event, index) => {
      if (event.kind !== "clearMessages" || present.has(event.data.fromMessageId)) return false;
      const { fromMessageId } = event.data;
      return !events
        .slice(0, index)
        .some(({ kind, data }) => kind === "message" && data.id === fromMessageId);
    }) + 1
  );
}

function holds(messages: Messages, messageId: string, part: ChatPart): boolean {
  const message = messages.find(({ id }) => id === messageId);
  return !!message?.parts.some((each) => deepEqual(each, part));
}

/** What the deltas add to a text that holds the first few of them already. */
function beyond(text: string, deltas: readonly string[]): string {
  for (let held = deltas.length; held > 0; held--) {
    if (text.endsWith(deltas.slice(0, held).join(""))) return deltas.slice(held).join("");
  }
  return deltas.join("");
}

/** A finished reply stays as it is, but for its end itself and for images that were still being made. */
function takesPart(parts: Parts, part: ChatPart, { isDelivery }: FoldOptions = {}): boolean {
  if (!isFinished(parts) || isDelivery?.(part)) return true;
  return isEnd(part) && !parts.some(isEnd);
}

/** A reply is told anew. A finished one doesn't open again, and delivered images stay. */
function takesReset(former: Parts, parts: Parts, { isDelivery }: FoldOptions = {}): boolean {
  if (!isFinished(former)) return true;
  return isFinished(parts) && !(isDelivery && former.some(isDelivery) && !parts.some(isDelivery));
}

function withPart(parts: Parts, part: ChatPart): Parts {
  const key = partKey(part);
  const index = key === undefined ? -1 : parts.findIndex((each) => partKey(each) === key);
  return index < 0 ? [...parts, part] : parts.with(index, part);
}

function withText(parts: Parts, delta: PartDelta, change: (text: string) => string): Parts {
  const key = deltaKey(delta);
  const index = parts.findIndex((part) => partKey(part) === key);
  const part = parts[index] as ChatPart & { readonly text: string };
  return index < 0 ? parts : parts.with(index, { ...part, text: change(part.text) } as ChatPart);
}

function changeParts(messages: Messages, id: string, change: (parts: Parts) => Parts): Messages {
  return changeMessage(messages, id, (message) => {
    const parts = message.role === "assistant" ? change(message.parts) : message.parts;
    return parts === message.parts ? message : ({ ...message, parts } as PlainChatMessage);
  });
}

function changeMessage(
  messages: Messages,
  id: string,
  change: (message: PlainChatMessage) => PlainChatMessage,
): Messages {
  const index = messages.findLastIndex((message) => message.id === id);
  const former = messages[index];
  if (!former) return messages;
  const changed = change(former);
  return changed === former ? messages : messages.with(index, changed);
}
