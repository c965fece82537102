import { CachedLoader } from "#/base/cached-loader";
import { createThrottledLoader, type LoadOptions } from "#/base/throttled-loader";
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

/** Fills the list of conversations: at once with those of the last time, and then with what the service has. */
export class ConversationRefresher {
  /** Answers why it failed, if it did. */
  readonly refresh: (options?: LoadOptions) => Promise<unknown>;
  readonly refreshFavorites: (options?: LoadOptions) => Promise<unknown>;

  readonly #options: ConversationRefresherOptions;
  readonly #childLists: CachedLoader<string, void>;
  #cacheRead: Promise<void> | undefined;

  constructor(options: ConversationRefresherOptions) {
    this.#options = options;
    const { backend, list, cache, now, onLeft } = options;
    this.refresh = createThrottledLoader(
      async () => {
        const asked = list.ask();
        const [summaries] = await Promise.all([backend.listConversations(), this.#readCache()]);
        const left = list.synchronize(summaries, asked);
        onLeft(left);
        await cache.update(summaries, left);
        return true;
      },
      refreshIntervalMs,
      now,
    );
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

  #readCache(): Promise<void> {
    const { cache, list } = this.#options;
    this.#cacheRead ??= cache.load().then((summaries) => {
      list.merge(summaries.filter(({ conversationId }) => !list.conversations.peek(conversationId)));
    });
    return this.#cacheRead;
  }
}
