import { sameItems } from "#/base/equality";
import { firstByKey } from "#/base/first-by-key";
import { groupBy } from "#/base/group-by";
import { oncePerObject } from "#/base/once-per-object";
import type { ChatPart } from "#/pages/client/records/part";
import type { ConversationEvent } from "../transport/chat-backend";
import {
  type AnyMessage,
  clearFrom,
  deltaKey,
  isEnd,
  isFinished,
  isOvertaken,
  partKey,
  type PlainChatMessage,
} from "../transport/plain-message";
import type { StreamedEvent } from "../transport/stream-events";

export interface FoldOptions {
  /** Tells whether a part brings finished images, which may come after the reply has ended. By default none does. */
  readonly isDelivery?: (part: ChatPart, reply: Parts) => boolean;
  /** Adds to the text of a part. By default it answers another part. */
  readonly lengthen?: (part: ChatPart, more: string) => ChatPart;
}

type Messages = readonly PlainChatMessage[];
type Parts = readonly ChatPart[];

/** What is told of one message: all of it, a part of it, or more text for one. */
export type MessageNews = Extract<StreamedEvent, { kind: "message" | "part" | "delta" }>;
type PartNews = Exclude<MessageNews, { kind: "message" }>;
export type DeltaNews = Exclude<PartNews, { kind: "part" }>;

/** The messages of a conversation after more events. */
export function applyEvents(
  messages: Messages,
  events: readonly StreamedEvent[],
  options?: FoldOptions,
): Messages {
  return inRuns(events).reduce((changed, run) => {
    const [event] = run;
    if (event?.kind === "clearMessages") return clearFrom(changed, event.data.fromMessageId);
    return changeMessages(changed, run, (former, news) => messageAfter(former, news, options));
  }, messages);
}

/** Puts together all events that leave the other messages alone, since thousands may come at once. Others stand alone. */
export function inRuns<Event extends ConversationEvent>(events: readonly Event[]): readonly Event[][] {
  const runs: Event[][] = [];
  for (const event of events) {
    const former = runs.at(-1);
    if (former && !concernsAll(former[0]!) && !concernsAll(event)) former.push(event);
    else runs.push([event]);
  }
  return runs;
}

function concernsAll({ kind }: ConversationEvent): boolean {
  return kind === "clearMessages" || kind === "snapshot";
}

/**
 * Changes each message once, by all that a run of events tells of it. New ones come last, and so does a question that others
 * have overtaken.
 */
export function changeMessages<Message extends AnyMessage>(
  messages: readonly Message[],
  run: readonly ConversationEvent[],
  change: (former: Message | undefined, news: readonly MessageNews[]) => Message | undefined,
): readonly Message[] {
  const places = placesOf(messages);
  const told = new Set<string>();
  // Nothing can be said of a message before it comes.
  const hasCome = (event: MessageNews) => {
    const id = messageIdOf(event);
    if (event.kind === "message") told.add(id);
    return places.has(id) || told.has(id);
  };
  const overtaken = new Set<Message>();
  let next: Message[] | undefined;
  for (const [id, news] of groupBy(run.filter(isMessageNews).filter(hasCome), messageIdOf)) {
    const former = messageWithId(messages, id);
    const message = change(former, news);
    if (!message || message === former) continue;
    next ??= [...messages];
    if (former && !isOvertaken(former, next)) next[places.get(id)!] = message;
    else {
      if (former) overtaken.add(former);
      next.push(message);
    }
  }
  return next?.filter((message) => !overtaken.has(message)) ?? messages;
}

/** Where each message stands, by its id. */
const placesOf = oncePerObject(
  (messages: readonly AnyMessage[]): ReadonlyMap<string, number> =>
    new Map(messages.map(({ id }, index) => [id, index])),
);

export function messageWithId<Message extends AnyMessage>(
  messages: readonly Message[],
  id: string,
): Message | undefined {
  return messages[placesOf(messages).get(id) ?? -1];
}

export function isMessageNews(event: ConversationEvent): event is MessageNews {
  return event.kind === "message" || event.kind === "part" || event.kind === "delta";
}

export function isDelta(event: ConversationEvent): event is DeltaNews {
  return event.kind === "delta";
}

export function messageIdOf({ kind, data }: MessageNews): string {
  return kind === "message" ? data.id : data.messageId;
}

/** A message after all that is told of it; nothing when it hasn't come yet. */
export function messageAfter(
  former: PlainChatMessage | undefined,
  news: readonly MessageNews[],
  options: FoldOptions = {},
): PlainChatMessage | undefined {
  let message = former;
  let ofParts: PartNews[] = [];
  for (const event of news) {
    if (event.kind !== "message") {
      ofParts.push(event);
      continue;
    }
    message = changeParts(message, (parts) => withNews(parts, ofParts, options));
    ofParts = [];
    const told = { ...event.data, parts: event.data.parts ?? [] } as PlainChatMessage;
    const isReset = !message || told.role === "user" || takesReset(message.parts, told.parts, options);
    if (isReset) message = told;
  }
  return changeParts(message, (parts) => withNews(parts, ofParts, options));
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
  const places = placesByKey(parts);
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

/** Where parts stand. Of two with one key the first is the one that changes. */
export function placesByKey(parts: Parts): Map<string | undefined, number> {
  return firstByKey(parts.keys(), (index) => partKey(parts[index]!));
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

export function changeParts(
  message: PlainChatMessage | undefined,
  change: (parts: Parts) => Parts,
): PlainChatMessage | undefined {
  if (message?.role !== "assistant") return message;
  const parts = change(message.parts);
  return parts === message.parts ? message : ({ ...message, parts } as PlainChatMessage);
}
