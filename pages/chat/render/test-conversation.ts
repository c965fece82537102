/*
 * Lets tests build a conversation message by message and read what it would show. Messages go
 * through toLiveMessage into a reactive list, createConversationRows derives the rows from it, and
 * `bubbles` and `outline` flatten the present rows into bubbles and lines of text. Giving a
 * message again under the same id continues the former one, which is how a test lets a reply grow.
 * The functions at the end make parts with default values that a test can override.
 */
import { cell } from "#/base/cell";
import { ReactiveList } from "#/base/reactive-list";
import type { ChatPart, ChatPartOf, TodoItem } from "#/pages/client/records/part";
import { type ChatMessage, type LivePart, toLiveMessage } from "../data/conversations/messages/chat-message";
import type { Bubble } from "./bubble";
import { createConversationRows } from "./conversation-rows";

/** A conversation whose bubbles a test reads as an outline. */
export class TestConversation {
  readonly messages$ = new ReactiveList<ChatMessage>();
  readonly answering$ = cell<string | undefined>(undefined);
  readonly todoList$ = cell<readonly TodoItem[]>([]);
  /**
   * Field initialisers run in order, so the list and the cells above must stay above: this object
   * is handed over here and has to hold them by then.
   */
  readonly rows$ = createConversationRows(this);

  ask(id: string, parts: ChatPart[] = [text("?")], metadata: object = {}): void {
    // The given metadata is spread last, so a test can replace the turnId of 1.
    this.#put({ id, role: "user", metadata: { turnId: 1, ...metadata }, parts });
  }

  /** Begins a reply, or goes on with it. */
  reply(id: string, parts: ChatPart[], userMessageId = "question"): void {
    this.#put({ id, role: "assistant", userMessageId, parts });
  }

  get bubbles(): readonly Bubble[] {
    return this.rows$.peek().flatMap(({ bubbles$ }) => bubbles$.peek());
  }

  get outline(): readonly string[] {
    return this.bubbles.map(outlineOf);
  }

  #put({ parts, ...message }: Parameters<typeof toLiveMessage>[0]): void {
    const former = this.messages$.peek().find(({ id }) => id === message.id);
    // The former message goes in as well, so that the new state can be joined to it. Only a
    // message without a former one is pushed, which keeps one entry for each id.
    const live = toLiveMessage({ ...message, parts: parts.map(toLivePart) }, former);
    if (!former) this.messages$.push(live);
  }
}

/**
 * Keyed by the part object itself, not by its id: two equal parts made separately get two live
 * parts. The weak keys let an entry go along with its part.
 */
const liveParts = new WeakMap<ChatPart, LivePart>();

/** A part that is given again is the same one. */
function toLivePart(part: ChatPart): LivePart {
  let live = liveParts.get(part);
  if (!live) {
    // A throwaway message is made just to have toLiveMessage turn the part into a live one. The
    // cast relies on one part yielding one live part.
    [live] = toLiveMessage({ id: "", role: "assistant", parts: [part] }).parts$.peek() as [LivePart];
    liveParts.set(part, live);
  }
  return live;
}

function outlineOf(bubble: Bubble): string {
  switch (bubble.kind) {
    case "text":
    case "thinking":
      return bubble.text$.peek();
    case "user-text":
      return `> ${[...bubble.images.map(({ url }) => url), bubble.text].join(" ")}`;
    case "attachment":
      return `file ${bubble.attachment.url}`;
    case "attached-images":
    case "image-gallery":
      return `images ${bubble.images.map(({ url }) => url).join(" ")}`;
    case "answers":
      // An answer may be one text or a list of them; flat makes both a list, as in "Drink: Yes,
      // No".
      return bubble.answers
        .map(({ header, answer }) => `${header}: ${[answer].flat().join(", ")}`)
        .join("; ");
    case "planning":
    case "sub-task":
    case "todo":
      return `${bubble.title} (${bubble.status}): ${bubble.children.map(outlineOf).join(" | ")}`;
    case "deep-research":
      return `${bubble.title} (${bubble.status}): ${bubble.group.parts.length} steps`;
    case "stopped":
      return `stopped ${bubble.abortMessage}`;
    case "error":
      return `error ${bubble.errorText}`;
    case "package":
      return `package ${bubble.packageName} ${bubble.status}`;
    case "preview":
      return `preview ${Object.keys(bubble.previews).join(" ")}`;
    case "loading":
      return "...";
    default: {
      // What remains are the bubbles that carry a call, for example "tool-call bash complete". An
      // absent error text leaves no trailing space.
      const { kind, call, status, errorText } = bubble;
      return [kind, call.toolName, status, errorText].filter(Boolean).join(" ");
    }
  }
}

/**
 * The content doubles as the id, so two texts with the same words need different ids in `fields`
 * to be told apart.
 */
export function text(content: string, fields: Partial<ChatPartOf<"text">> = {}): ChatPartOf<"text"> {
  return { kind: "text", id: content, text: content, done: true, ...fields };
}

/**
 * The tool's name doubles as the id, so a second call of the same tool needs an id of its own in
 * `fields`.
 */
export function call(
  toolName: string,
  fields: Partial<ChatPartOf<"tool-call">> = {},
): ChatPartOf<"tool-call"> {
  return { kind: "tool-call", id: toolName, toolName, status: "complete", ...fields };
}

export const complete: ChatPart = { kind: "complete", reason: "normal" };
