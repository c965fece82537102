import { attempt } from "#/base/attempt";
import { derive, type Readable } from "#/base/cell";
import { sameItems } from "#/base/equality";
import type { TodoItem } from "#/pages/client/records/part";
import type { ChatMessage } from "../data/conversations/messages/chat-message";
import type { Bubble } from "./bubble";
import { keepUnchanged } from "./keep-unchanged";
import { findPlaces, isSamePlace, type MessagePlace } from "./message-place";
import { replyBubbles } from "./reply-bubbles";
import { userBubbles } from "./user-bubbles";

// The road from messages to the screen has three stages, all of them pure:
//
//   parts        what the service sends: texts, tool calls, attachments, marks ... (data/messages)
//   render tree  what belongs together is in groups, and what something later has made good is gone (render-tree.ts)
//   bubbles      plain data, each drawn by the view of its kind (bubble.ts; reply-bubbles.ts and user-bubbles.ts)
//
// What the rules must know of a tool call stands in tool-call-facts.ts, where each call is looked through once.
//
// This module walks the road for a whole conversation, one row a message, and does no more than it must. A row is worked
// out when somebody first looks at it. It is worked out again when its message gets, changes or loses a part, or when
// its place in the conversation changes; what shows the same then stays the same object. A token reaches none of this:
// it goes into one cell, which the view of its bubble follows. What all messages share, such as the theme, the views
// read for themselves.

interface ConversationSources {
  readonly messages$: Readable<readonly ChatMessage[]>;
  /** The user's message that is being answered. */
  readonly answering$: Readable<string | undefined>;
  readonly todoList$: Readable<readonly TodoItem[]>;
}

/** One message of a conversation. */
export interface ConversationRow {
  /** The message's id. */
  readonly key: string;
  /** From top to bottom. There may be none, as long as a reply does nothing that is to be seen. */
  readonly bubbles$: Readable<readonly Bubble[]>;
}

/** The rows of a conversation, from top to bottom. They follow their sources only while they are followed themselves. */
export function createConversationRows(sources: ConversationSources): Readable<readonly ConversationRow[]> {
  const { messages$, answering$, todoList$ } = sources;
  // A message that has changed is another object, but its list of parts stays the same.
  const rows = new WeakMap<ChatMessage["parts$"], MessageRow>();
  return derive(() => {
    const messages = messages$.value;
    const places = findPlaces(messages, answering$.value);
    return messages.map((message, index) => {
      const former = rows.get(message.parts$);
      const place = places[index]!;
      if (former?.message === message && isSamePlace(former.place, place)) return former;
      const row = new MessageRow(message, place, todoList$, former?.latest);
      rows.set(message.parts$, row);
      return row;
    });
  }, sameItems);
}

class MessageRow implements ConversationRow {
  readonly message: ChatMessage;
  readonly place: MessagePlace;
  /** What it showed when somebody last looked. */
  latest: readonly Bubble[];

  readonly #todoList$: Readable<readonly TodoItem[]>;
  #bubbles$: Readable<readonly Bubble[]> | undefined;

  constructor(
    message: ChatMessage,
    place: MessagePlace,
    todoList$: Readable<readonly TodoItem[]>,
    latest: readonly Bubble[] = [],
  ) {
    this.message = message;
    this.place = place;
    this.latest = latest;
    this.#todoList$ = todoList$;
  }

  get key(): string {
    return this.message.id;
  }

  get bubbles$(): Readable<readonly Bubble[]> {
    return (this.#bubbles$ ??= derive(() => this.#look()));
  }

  #look(): readonly Bubble[] {
    const { message, place } = this;
    // One message that can't be read mustn't take the others away.
    attempt("[ConversationRows] a message can't be shown", () => {
      const bubbles =
        message.role === "user" ? userBubbles(message, place) : replyBubbles(message, place, this.#todoList$);
      this.latest = keepUnchanged(this.latest, bubbles);
    });
    return this.latest;
  }
}
