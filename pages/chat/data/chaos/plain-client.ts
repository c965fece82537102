/*
 * Keeps each conversation as an array of plain messages and brings it up to date from the
 * backend's events. A snapshot is merged into what is held, and other changes are folded in by
 * `applyEvent`. Beside the messages it tracks which user message is being answered, since the
 * merge needs to know that.
 */
import { type Dispose } from "#/base/lifetime";
import type { ChatBackend, ConversationEvent } from "../chat-backend";
import { applyEvent } from "../fold-events";
import { mergeConversation } from "../merge-conversation";
import { isFinished, type PlainChatMessage } from "../plain-message";

/** The least that holds conversations: what the stores do with live messages, done with plain records. */
export class PlainClient {
  readonly conversations = new Map<string, readonly PlainChatMessage[]>();
  readonly #answering = new Map<string, string>();
  readonly #backend: ChatBackend;
  readonly dispose: Dispose;

  constructor(backend: ChatBackend) {
    this.#backend = backend;
    this.dispose = backend.onConversationEvent((event) => this.#apply(event));
  }

  async open(conversationId: string): Promise<void> {
    this.#backend.setWalActiveConversation(conversationId);
    // Loaded once at most while it is held; the binding is resumed each time, after the load.
    if (!this.conversations.has(conversationId)) await this.#backend.loadConversation(conversationId);
    await this.#backend.resumeConversationBinding(conversationId);
  }

  async ask(conversationId: string, userMessageId: string): Promise<void> {
    const message: PlainChatMessage = {
      id: userMessageId,
      role: "user",
      parts: [{ kind: "text", text: userMessageId }],
    };
    this.conversations.set(conversationId, [...(this.conversations.get(conversationId) ?? []), message]);
    // Set before the request goes out, so that a snapshot arriving meanwhile is merged with the
    // knowledge that this message awaits its reply.
    this.#answering.set(conversationId, userMessageId);
    await this.#backend.completion({ conversationId, userMessageId, input: userMessageId });
    this.#answering.delete(conversationId);
  }

  #apply(event: ConversationEvent): void {
    const { conversationId } = event;
    const messages = this.conversations.get(conversationId);
    if (event.kind === "snapshot") {
      const answering = this.#answering.get(conversationId);
      this.conversations.set(
        conversationId,
        mergeConversation(messages ?? [], event.snapshot, { answering }),
      );
    } else if (event.kind === "resumed") {
      // Tells that the stream is over even if the closing event itself was missed.
      if (event.range.streamState === "completed") this.#answering.delete(conversationId);
    } else if (messages) {
      // Events for a conversation that isn't held are dropped, as there is nothing to fold them
      // into.
      const changed = applyEvent(messages, event);
      this.conversations.set(conversationId, changed);
      const last = changed.at(-1);
      if (last?.role === "assistant") {
        if (isFinished(last.parts)) this.#answering.delete(conversationId);
        else this.#answering.set(conversationId, last.userMessageId!);
      }
    }
  }
}
