import { CachedLoader } from "#/base/cached-loader";
import { isRecent } from "#/base/is-recent";
import { createThrottledLoader, type LoadOptions } from "#/base/throttled-loader";
import type { ConversationRecord } from "#/pages/client/records/conversation";
import type { ChatBackend } from "../transport/chat-backend";
import type { ConversationCache } from "./conversation-cache";
import type { ConversationList } from "./conversation-list";

interface ConversationRefresherOptions {
  readonly backend: ChatBackend;
  readonly list: ConversationList;
  readonly cache: ConversationCache;
  readonly now: () => number;
  /** Hears which conversations are gone. */
  readonly onLeft: (ids: readonly string[]) => void;
}

const refreshIntervalMs = 300_000;
/** Long lists take a hundred requests. Until then the newest page tells what has happened elsewhere. */
const refreshAllIntervalMs = 3_600_000;

/** Fills the list of conversations: at once with those of the last time, and then with what the service has. */
export class ConversationRefresher {
  /** Answers why it failed, if it did. */
  readonly refresh: (options?: LoadOptions) => Promise<unknown>;
  readonly refreshFavorites: (options?: LoadOptions) => Promise<unknown>;

  readonly #options: ConversationRefresherOptions;
  readonly #childLists: CachedLoader<string, void>;
  #cacheRead: Promise<void> | undefined;
  /** When the whole list was here last. */
  #completeAt = -Infinity;

  constructor(options: ConversationRefresherOptions) {
    this.#options = options;
    const { backend, list, cache, now } = options;
    const isComplete = () => isRecent(this.#completeAt, refreshAllIntervalMs, now());
    const refresh = createThrottledLoader(
      async () => {
        if (isComplete()) await this.#loadNewest();
        // The user may have asked for all of it meanwhile.
        if (!isComplete()) await this.#loadAll();
        return true;
      },
      refreshIntervalMs,
      now,
    );
    this.refresh = (loadOptions) => {
      if (loadOptions?.force) this.#completeAt = -Infinity;
      return refresh(loadOptions);
    };
    this.refreshFavorites = createThrottledLoader(
      async () => {
        const asked = list.ask();
        const [page] = await Promise.all([backend.listFavoriteConversations(), this.#readCache()]);
        list.mergeFavorites(page.items, page.hasMore, asked);
        return true;
      },
      refreshIntervalMs,
      now,
    );
    this.#childLists = new CachedLoader(async (parentId) => {
      const asked = list.ask();
      const summaries = await backend.listChildConversations(parentId);
      list.merge(summaries, asked);
      void cache.update(summaries);
    });
  }

  /** Asks for the sub-sessions of a conversation, once. */
  loadChildren(parentId: string): Promise<void> {
    return this.#childLists.get(parentId);
  }

  async #loadNewest(): Promise<void> {
    const { backend, list, cache } = this.#options;
    const asked = list.ask();
    for await (const page of backend.listConversations()) {
      list.mergePage(page, asked);
      await cache.update(page);
      return;
    }
  }

  /** Shows each page as it comes. What is on none of them leaves with the last. */
  async #loadAll(): Promise<void> {
    const { backend, list, cache, now, onLeft } = this.#options;
    const asked = list.ask();
    const cacheRead = this.#readCache();
    const summaries: ConversationRecord[] = [];
    for await (const page of backend.listConversations()) {
      await cacheRead;
      list.mergePage(page, asked);
      void cache.update(page);
      summaries.push(...page);
    }
    await cacheRead;
    const left = list.synchronize(summaries, asked);
    this.#completeAt = now();
    onLeft(left);
    await cache.update([], left);
  }

  #readCache(): Promise<void> {
    const { cache, list } = this.#options;
    this.#cacheRead ??= cache.load().then((summaries) => {
      list.merge(summaries.filter(({ conversationId }) => !list.conversations.peek(conversationId)));
    });
    return this.#cacheRead;
  }
}
