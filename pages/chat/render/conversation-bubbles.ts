import { attempt } from "#/base/attempt";
import { derive, type Readable } from "#/base/cell";
import { sameItems, shallowEqual } from "#/base/equality";
import type { TodoItem } from "#/contracts/chat-data/part";
import type { ChatMessage } from "../data/messages/chat-message";
import type { Bubble } from "./bubble";
import { keepUnchanged } from "./keep-unchanged";
import { findPlaces, type MessagePlace } from "./message-place";
import { replyBubbles } from "./reply-bubbles";
import { userBubbles } from "./user-bubbles";

// The road from messages to the screen has three stages, all of them pure:
//
//   parts        what the service sends: texts, tool calls, attachments, markers ... (data/messages)
//   render tree  what belongs together is in groups, and what something later has made good is gone (render-tree.ts)
//   bubbles      plain data for one view each (bubble.ts, reply-bubbles.ts, user-bubbles.ts)
//
// What the rules know of a tool call they read from tool-call-facts.ts, where each call is classified once. This module
// walks the road for a whole conversation and keeps what hasn't changed: a message is looked at again when its parts
// come, change or go, or when its place in the conversation changes. A token does neither. It reaches one cell, which
// the view of its bubble follows. What all messages share, such as the theme, the views read for themselves.

interface ConversationSources {
  readonly messages$: Readable<readonly ChatMessage[]>;
  /** The user's message that is being answered. */
  readonly answering$: Readable<string | undefined>;
  readonly todoList$: Readable<readonly TodoItem[]>;
}

/** The bubbles of a conversation, from top to bottom. There is nothing to dispose: it only follows while it is followed. */
export function createConversationBubbles(sources: ConversationSources): Readable<readonly Bubble[]> {
  const { messages$, answering$, todoList$ } = sources;
  const known = new WeakMap<ChatMessage["parts$"], ShownMessage>();
  const shown$ = derive(() => {
    const messages = messages$.value;
    const places = findPlaces(messages, answering$.value, todoList$);
    return messages.map((message, index) => {
      const former = known.get(message.parts$);
      const place = places[index]!;
      if (former?.message === message && shallowEqual(former.place, place)) return former;
      const shown = showMessage(message, place, former?.bubbles$.peek());
      known.set(message.parts$, shown);
      return shown;
    });
  }, sameItems);
  return derive(() => shown$.value.flatMap(({ bubbles$ }) => bubbles$.value), sameItems);
}

interface ShownMessage {
  readonly message: ChatMessage;
  readonly place: MessagePlace;
  readonly bubbles$: Readable<readonly Bubble[]>;
}

function showMessage(
  message: ChatMessage,
  place: MessagePlace,
  former: readonly Bubble[] = [],
): ShownMessage {
  let bubbles = former;
  const bubbles$ = derive(() => {
    // One message that can't be read mustn't take the others away.
    attempt("[ConversationBubbles] a message can't be shown", () => {
      const next = message.role === "user" ? userBubbles(message, place) : replyBubbles(message, place);
      bubbles = keepUnchanged(bubbles, next);
    });
    return bubbles;
  });
  return { message, place, bubbles$ };
}
