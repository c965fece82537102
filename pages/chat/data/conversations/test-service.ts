/*
 * Plays the chat backend from a map in memory. The conversation calls pass through one private
 * step that notes the question, fails if the service is down, works out the answer at once and
 * only then waits for a hold to end. Tests fill the map with store, steer timing with hold, isDown
 * and connect, and read from asked what was requested.
 */
import { EventEmitter } from "#/base/event-emitter";
import type { ConversationRecord } from "#/pages/client/records/conversation";
import type { ChatBackend } from "../transport/chat-backend";
import { createLoggedOutChatBackend } from "../transport/logged-out-backend";

/** A service with conversations for tests of the stores. The test decides when it answers, and whether it can. */
export class TestService {
  readonly conversations = new Map<string, ConversationRecord>();
  /** What was asked, in order. */
  readonly asked: string[] = [];
  /**
   * Looked at when a question is asked: one that is already held still gets its answer after this
   * turns true.
   */
  isDown = false;
  /**
   * Must be above zero, since listing ends only at a page shorter than this.
   */
  pageSize = 100;
  /** Gets each stored conversation that is loaded. */
  onLoaded: (record: ConversationRecord) => void = () => {};

  readonly #events = new EventEmitter<{ connected: void }>();
  #answering: Promise<void> = Promise.resolve();

  /**
   * The spread comes first, so that the calls below replace those of the logged-out backend and
   * the rest stay as they are there.
   */
  readonly backend: ChatBackend = {
    ...createLoggedOutChatBackend(),
    onConnected: (listener) => this.#events.on("connected", listener),
    listConversations: () => this.#listConversations(),
    listChildConversations: (parentId) =>
      this.#answer(`list ${parentId}`, () =>
        [...this.conversations.values()].filter(
          ({ parentConversationId }) => parentConversationId === parentId,
        ),
      ),
    listFavoriteConversations: () =>
      this.#answer("favorites", () => ({
        items: [...this.conversations.values()].filter(({ isFavorite }) => isFavorite),
        hasMore: false,
      })),
    createConversation: (input) =>
      this.#answer("create", () => {
        const { conversationId, title, agentId, chatTools = [], metadata } = input;
        return {
          conversation: this.store(conversationId, { title, agentId, chatTools, metadata }),
          messages: [],
        };
      }),
    updateConversation: ({ conversationId, updates }) =>
      this.#answer(`update ${updates.title}`, () =>
        this.store(conversationId, { ...updates, agentId: updates.agentId ?? undefined }),
      ),
    favoriteConversation: (id) =>
      this.#answer("favorite", () => this.store(id, { isFavorite: true, favoritedAt: 1 })),
    unfavoriteConversation: (id) =>
      this.#answer("unfavorite", () => this.store(id, { isFavorite: undefined, favoritedAt: undefined })),
    deleteConversation: (id) => this.#answer("delete", () => void this.conversations.delete(id)),
    loadConversation: (id) =>
      this.#answer("load", () => {
        // An unknown id gives false instead of an error, and onLoaded isn't called.
        const record = this.conversations.get(id);
        if (record) this.onLoaded(record);
        return record !== undefined;
      }),
  };

  store(conversationId: string, fields: Partial<ConversationRecord> = {}): ConversationRecord {
    const former = this.conversations.get(conversationId);
    // Later spreads win, even with undefined: that is how unfavoriting clears the two fields of
    // the former record.
    const record = { userId: "ann", chatTools: [], createdAt: 1, updatedAt: 1, ...former, ...fields };
    this.conversations.set(conversationId, { ...record, conversationId });
    return this.conversations.get(conversationId)!;
  }

  /** Answers nothing until the result is called. What is asked meanwhile is answered as of the moment of asking. */
  hold(): () => void {
    let release = () => {};
    // The promise runs its callback at once, so release is already the real one when it is
    // returned.
    this.#answering = new Promise((resolve) => {
      release = resolve;
    });
    return release;
  }

  connect(): void {
    // Comes before the event, so that listeners who ask something right away are answered.
    this.isDown = false;
    this.#events.emit("connected");
  }

  async *#listConversations(): AsyncGenerator<readonly ConversationRecord[]> {
    for (let skip = 0; ; skip += this.pageSize) {
      const page = await this.#answer("list", () =>
        [...this.conversations.values()]
          .filter(({ parentConversationId }) => !parentConversationId)
          .slice(skip, skip + this.pageSize),
      );
      yield page;
      // With a page size of 2, four conversations take three questions: two full pages, then an
      // empty one that ends the list.
      if (page.length < this.pageSize) return;
    }
  }

  async #answer<T>(question: string, answer: () => T): Promise<T> {
    // Noted before the check, so failed questions are listed too.
    this.asked.push(question);
    if (this.isDown) throw new Error("The service is down");
    // Runs before the first await, so changes to the map take effect even while the answer is
    // held.
    const result = answer();
    await this.#answering;
    return result;
  }
}
