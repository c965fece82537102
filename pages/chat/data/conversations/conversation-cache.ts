import { asAnswered } from "#/base/answers";
import { deepEqual } from "#/base/equality";
import { isDefined } from "#/base/is-defined";
import { type KeyValueStore, openKeyValueStore } from "#/pages/client/key-value-store";
import { type ConversationRecord, readConversation } from "#/pages/client/records/conversation";

/**
 * The conversations as they were listed last, kept on this machine so that they are there at once: just as the service
 * answered them, since another version may read more of them. Holds those of every user who signed in here, and answers
 * only this user's. Failures are logged: all that is lost is the head start.
 */
export class ConversationCache {
  readonly #userId: string;
  readonly #store: KeyValueStore<unknown>;
  /** What is known to be stored, so that only changes are written. */
  readonly #stored = new Map<string, unknown>();

  constructor(
    userId: string,
    store: KeyValueStore<unknown> = openKeyValueStore("zavik-chat-conversations", "zavik-chat-conversations"),
  ) {
    this.#userId = userId;
    this.#store = store;
  }

  /** The newest first, as the service lists them: after a deletion the first one is opened. */
  async load(): Promise<ConversationRecord[]> {
    try {
      const own = (await this.#store.values())
        .map(readConversation)
        .filter(isDefined)
        .filter(({ userId }) => userId === this.#userId)
        .toSorted((a, b) => b.updatedAt - a.updatedAt);
      for (const summary of own) this.#stored.set(summary.conversationId, asAnswered(summary));
      return own;
    } catch (error) {
      console.error("[ConversationStore] the cached conversations could not be read", error);
      return [];
    }
  }

  async clear(): Promise<void> {
    await this.load();
    await this.update([], [...this.#stored.keys()]);
  }

  async update(summaries: readonly ConversationRecord[], removedIds: readonly string[] = []): Promise<void> {
    const changed = summaries
      .map((summary) => [summary.conversationId, asAnswered(summary)] as const)
      .filter(([id, summary]) => !deepEqual(this.#stored.get(id), summary));
    if (changed.length === 0 && removedIds.length === 0) return;
    for (const id of removedIds) this.#stored.delete(id);
    for (const [id, summary] of changed) this.#stored.set(id, summary);
    try {
      await this.#store.change(changed, removedIds);
    } catch (error) {
      for (const [id] of changed) this.#stored.delete(id);
      console.error("[ConversationStore] the conversations could not be cached", error);
    }
  }
}
