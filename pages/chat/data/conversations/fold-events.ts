import { contentKeys } from "#/base/content-keys";
import { sameItems } from "#/base/equality";
import type { ChatPart } from "#/pages/client/records/part";
import type { ConversationEvent } from "../transport/chat-backend";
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
  readonly isDelivery?: (part: ChatPart, reply: Parts) => boolean;
  /** Adds to the text of a part. By default it answers another part. */
  readonly lengthen?: (part: ChatPart, more: string) => ChatPart;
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
    case "part":
    case "delta":
      return changeParts(messages, event.data.messageId, (parts) => withNews(parts, [event], options));
    case "clearMessages":
      return clearFrom(messages, event.data.fromMessageId);
    case "summary":
    case "historyUpdated":
      return messages;
  }
}

/** The same after several events. */
export function applyEvents(
  messages: Messages,
  events: readonly StreamedEvent[],
  options?: FoldOptions,
): Messages {
  return inRuns(events).reduce((changed, run) => {
    const news = run.filter(isPartNews);
    if (!news[0]) return applyEvent(changed, run[0]!, options);
    return changeParts(changed, news[0].data.messageId, (parts) => withNews(parts, news, options));
  }, messages);
}

/** Puts together what is told of one reply without a break, since that may be thousands of parts. Others stand alone. */
export function inRuns<Event extends ConversationEvent>(events: readonly Event[]): readonly Event[][] {
  const runs: Event[][] = [];
  for (const event of events) {
    const former = runs.at(-1);
    const [begun] = former ?? [];
    const goesOn =
      begun &&
      isPartNews(begun) &&
      isPartNews(event) &&
      begun.conversationId === event.conversationId &&
      begun.data.messageId === event.data.messageId;
    if (goesOn) former!.push(event);
    else runs.push([event]);
  }
  return runs;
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
  const toldWhole = new Set<string>();
  const deltas = new Map<string, PartDelta[]>();
  const others: StreamedEvent[] = [];
  const holds = partFinder(stored);
  for (const event of events.slice(countOutdated(stored, events))) {
    if (event.kind === "message") toldWhole.add(event.data.id);
    if (event.kind === "part") {
      const { messageId, part } = event.data;
      const key = partKey(part);
      if (key !== undefined) toldWhole.add(`${messageId} ${key}`);
      else if (!toldWhole.has(messageId) && holds(messageId, part)) continue;
    }
    if (event.kind === "delta") {
      const key = `${event.data.messageId} ${deltaKey(event.data)}`;
      if (!toldWhole.has(event.data.messageId) && !toldWhole.has(key)) {
        const begun = deltas.get(key);
        if (begun) begun.push(event.data);
        else deltas.set(key, [event.data]);
        continue;
      }
    }
    others.push(event);
  }
  let messages = applyEvents(stored, others, options);
  for (const [key, [first, ...more]] of deltas) {
    if (!first || toldWhole.has(first.messageId) || toldWhole.has(key)) continue;
    const added = [first, ...more].map(({ delta }) => delta);
    messages = changeParts(messages, first.messageId, (parts) => {
      const index = parts.findIndex((part) => partKey(part) === deltaKey(first));
      const part = parts[index];
      return part && "text" in part ? parts.with(index, longer(part, beyond(part.text ?? "", added))) : parts;
    });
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

/** Finds parts without a key in stored messages, which may have thousands. */
function partFinder(messages: Messages): (messageId: string, part: ChatPart) => boolean {
  const keyOf = contentKeys();
  const keys = new Map<string, ReadonlySet<string>>();
  return (messageId, part) => {
    let held = keys.get(messageId);
    if (!held) {
      const parts = messages.find(({ id }) => id === messageId)?.parts ?? [];
      keys.set(messageId, (held = new Set(parts.filter((each) => !partKey(each)).map(keyOf))));
    }
    return held.has(keyOf(part));
  };
}

/** What the deltas add to a text that holds the first few of them already. */
function beyond(text: string, deltas: readonly string[]): string {
  const added = deltas.join("");
  let length = added.length;
  for (const delta of deltas.toReversed()) {
    if (text.endsWith(added.slice(0, length))) return added.slice(length);
    length -= delta.length;
  }
  return added;
}

export type PartNews = Extract<StreamedEvent, { kind: "part" | "delta" }>;

export function isPartNews(event: ConversationEvent): event is PartNews {
  return event.kind === "part" || event.kind === "delta";
}

/**
 * The parts of a reply after all that is told of them. A finished reply stays as it is, but for its end itself and for
 * images that were still being made.
 */
function withNews(
  parts: Parts,
  news: readonly PartNews[],
  { isDelivery, lengthen = longer }: FoldOptions = {},
): Parts {
  const changed = [...parts];
  // Of two parts with one key the first is the one that changes.
  const places = new Map(changed.map((part, index) => [partKey(part), index] as const).toReversed());
  let hasFinished = isFinished(parts);
  let hasEnd = parts.some(isEnd);
  for (const { kind, data } of news) {
    if (kind === "delta") {
      const place = hasFinished ? undefined : places.get(deltaKey(data));
      if (place !== undefined) changed[place] = lengthen(changed[place]!, data.delta);
      continue;
    }
    const { part } = data;
    if (hasFinished && !isDelivery?.(part, changed) && (hasEnd || !isEnd(part))) continue;
    const key = partKey(part);
    const place = (key === undefined ? undefined : places.get(key)) ?? changed.length;
    changed[place] = part;
    places.set(key, place);
    hasFinished ||= isFinished([part]);
    hasEnd ||= isEnd(part);
  }
  return sameItems(parts, changed) ? parts : changed;
}

/** A reply is told anew. A finished one doesn't open again, and delivered images stay. */
function takesReset(former: Parts, parts: Parts, { isDelivery }: FoldOptions = {}): boolean {
  if (!isFinished(former)) return true;
  const delivers = (part: ChatPart) => !!isDelivery?.(part, former);
  return isFinished(parts) && !(former.some(delivers) && !parts.some(delivers));
}

export function longer(part: ChatPart, more: string): ChatPart {
  return "text" in part ? ({ ...part, text: part.text + more } as ChatPart) : part;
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
