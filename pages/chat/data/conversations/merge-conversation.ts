import { contentKeys } from "#/base/content-keys";
import { deepEqual, sameItems } from "#/base/equality";
import type { ChatPart } from "#/pages/client/records/part";
import type { ConversationSnapshot } from "../transport/chat-backend";
import {
  isFinished,
  isLocalMessage,
  partKey,
  type PlainChatMessage,
  toPlainMessage,
} from "../transport/plain-message";
import type { StreamedEvent } from "../transport/stream-events";
import { applyEvents, type FoldOptions } from "./fold-events";
import { replayOver } from "./replay-over";

/**
 * The one merge of a stored conversation into the live one. Answers the messages that are to stand there, in order. What
 * doesn't change is the very object that `ours` holds, down to the single part, so that only changes are drawn again.
 */
export function mergeConversation(
  ours: readonly PlainChatMessage[],
  { detail, unheard, since, runningReplyId }: ConversationSnapshot,
  options: FoldOptions = {},
): readonly PlainChatMessage[] {
  const stored = detail.messages.map(toPlainMessage);
  const known = hear(ours, { unheard, stored }, options);
  const current = replayOver(stored, since, options);
  // What is being written may not be stored yet.
  const reply = known.find(({ id }) => id === runningReplyId);
  const questionId = reply?.role === "assistant" ? reply.userMessageId : undefined;
  // What an earlier page has logged of a message may have holes.
  const held = new Set(ours.map(({ id }) => id));
  return weave(known, current, {
    keyOf: (message) => message.id,
    merge: (mine, theirs) => mergeMessage(mine, theirs, { ...options, isWhole: held.has(mine.id) }),
    stays: (message) => isLocalMessage(message) || message === reply || message.id === questionId,
  });
}

/** Our messages after the events that nobody here has heard. Of a stored message these may tell nothing but the rest. */
function hear(
  ours: readonly PlainChatMessage[],
  { unheard, stored }: { unheard: readonly StreamedEvent[]; stored: readonly PlainChatMessage[] },
  options: FoldOptions,
): readonly PlainChatMessage[] {
  if (unheard.length === 0) return ours;
  const heard = applyEvents(ours, unheard, options);
  const heardIds = new Set(heard.map(({ id }) => id));
  const begun = stored.filter(({ id }) => !heardIds.has(id));
  const rest = unheard.filter(({ data }) => "messageId" in data && !heardIds.has(data.messageId));
  return [...heard, ...replayOver(begun, rest, options)];
}

function mergeMessage(
  ours: PlainChatMessage,
  theirs: PlainChatMessage,
  { isDelivery = () => false, isWhole }: FoldOptions & { readonly isWhole: boolean },
): PlainChatMessage {
  if (theirs.role === "user") return deepEqual(ours, theirs) ? ours : theirs;
  const finished = isFinished(theirs.parts);
  // What is stored lags behind what was streamed: a finished reply never opens again.
  if (isWhole && isFinished(ours.parts) && !finished) return ours;

  const contentKey = contentKeys();
  const parts = weave(ours.parts, theirs.parts, {
    keyOf: (part) => partKey(part) ?? contentKey(part),
    merge: (mine, its) => {
      if (!partKey(its) || deepEqual(mine, its)) return mine;
      if (isDelivery(mine, ours.parts) && !isDelivery(its, theirs.parts)) return mine;
      return !finished && isFurther(mine, its) ? mine : its;
    },
    stays: (part) => !finished || isDelivery(part, ours.parts),
  });
  const merged = { ...theirs, parts } as PlainChatMessage;
  return parts === ours.parts && deepEqual({ ...ours, parts }, merged) ? ours : merged;
}

/** What is stored may be older than what has come of the part. */
function isFurther(ours: ChatPart, theirs: ChatPart): boolean {
  if (ours.kind === "request" && theirs.kind === "request") return !!ours.done && !theirs.done;
  if (ours.kind === "tool-call" && theirs.kind === "tool-call") {
    return ours.status !== "running" && theirs.status === "running";
  }
  return "text" in ours && "text" in theirs && !!ours.text?.startsWith(theirs.text ?? "");
}

interface WeaveOptions<Item> {
  readonly keyOf: (item: Item) => string;
  readonly merge: (ours: Item, theirs: Item) => Item;
  /** Tells whether an item that only we have is kept. */
  readonly stays: (item: Item) => boolean;
}

/** Their items in their order, and behind the item that it followed each of ours that stays. */
function weave<Item>(
  ours: readonly Item[],
  theirs: readonly Item[],
  { keyOf, merge, stays }: WeaveOptions<Item>,
): readonly Item[] {
  const ourKeys = ours.map(keyOf);
  const theirKeys = theirs.map(keyOf);
  const oursByKey = new Map(ours.map((item, index) => [ourKeys[index]!, item]));
  const common = new Set(theirKeys);
  const kept = new Map<string | undefined, Item[]>();
  let followed: string | undefined;
  for (const [index, item] of ours.entries()) {
    const key = ourKeys[index]!;
    if (common.has(key)) followed = key;
    else if (stays(item)) {
      const others = kept.get(followed);
      if (others) others.push(item);
      else kept.set(followed, [item]);
    }
  }
  const lists: Item[][] = [];
  const rest = kept.get(undefined) ?? [];
  if (followed !== undefined) lists.push(rest);
  for (const [index, item] of theirs.entries()) {
    const key = theirKeys[index]!;
    const mine = oursByKey.get(key);
    lists.push([mine === undefined ? item : merge(mine, item)], kept.get(key) ?? []);
    kept.delete(key);
  }
  // Where nothing is in common, what only we have is the newest.
  if (followed === undefined) lists.push(rest);
  const woven = lists.flat();
  return sameItems(ours, woven) ? ours : woven;
}
