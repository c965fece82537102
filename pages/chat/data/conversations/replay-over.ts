import { contentKeys } from "#/base/content-keys";
import { groupBy } from "#/base/group-by";
import { overlaps } from "#/base/overlaps";
import type { ChatPart } from "#/pages/client/records/part";
import { deltaKey, partKey, type PlainChatMessage } from "../transport/plain-message";
import type { StreamedEvent } from "../transport/stream-events";
import {
  applyEvents,
  changeMessages,
  changeParts,
  type DeltaNews,
  type FoldOptions,
  isDelta,
  longer,
  messageWithId,
  placesByKey,
} from "./fold-events";

type Messages = readonly PlainChatMessage[];
type Parts = readonly ChatPart[];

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
  const isTold = ({ data }: DeltaNews) =>
    toldWhole.has(data.messageId) || toldWhole.has(`${data.messageId} ${deltaKey(data)}`);
  const begun: DeltaNews[] = [];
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
    if (event.kind === "delta" && !isTold(event)) begun.push(event);
    else others.push(event);
  }
  const untold = begun.filter((event) => !isTold(event));
  return changeMessages(applyEvents(stored, others, options), untold, (message, news) =>
    changeParts(message, (parts) => withRest(parts, news.filter(isDelta))),
  );
}

/** The parts of a reply with what deltas add to texts that may hold the first few of them already. */
function withRest(parts: Parts, deltas: readonly DeltaNews[]): Parts {
  const changed = [...parts];
  const places = placesByKey(parts);
  for (const [key, news] of groupBy(deltas, ({ data }) => deltaKey(data))) {
    const place = places.get(key);
    const part = place === undefined ? undefined : parts[place];
    if (!part || !("text" in part)) continue;
    const added = news.map(({ data }) => data.delta);
    changed[place!] = longer(part, beyond(part.text ?? "", added));
  }
  return changed;
}

/** Whatever was cleared by the time of storing was told before: how many events that makes. */
function countOutdated(stored: Messages, events: readonly StreamedEvent[]): number {
  const present = new Set(stored.map(({ id }) => id));
  let count = 0;
  for (const [index, { kind, data }] of events.entries()) {
    if (kind === "message") present.add(data.id);
    if (kind === "clearMessages" && !present.has(data.fromMessageId)) count = index + 1;
  }
  return count;
}

/** Finds parts without a key in stored messages, which may have thousands. */
function partFinder(messages: Messages): (messageId: string, part: ChatPart) => boolean {
  const keyOf = contentKeys();
  const keys = new Map<string, ReadonlySet<string>>();
  return (messageId, part) => {
    let held = keys.get(messageId);
    if (!held) {
      const parts = messageWithId(messages, messageId)?.parts ?? [];
      keys.set(messageId, (held = new Set(parts.filter((each) => !partKey(each)).map(keyOf))));
    }
    return held.has(keyOf(part));
  };
}

/** What the deltas add to a text that holds the first few of them already. */
function beyond(text: string, deltas: readonly string[]): string {
  const added = deltas.join("");
  const ends = new Set<number>();
  let end = 0;
  for (const delta of deltas) ends.add((end += delta.length));
  for (const length of overlaps(text, added)) if (ends.has(length)) return added.slice(length);
  return added;
}
