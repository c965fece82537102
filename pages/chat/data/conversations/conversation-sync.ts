import { keepHidden } from "#/base/answers";
import { ReactiveSet } from "#/base/reactive-set";
import { retry } from "#/base/retry";
import { singleFlight } from "#/base/single-flight";
import type { Timers } from "#/pages/client/clock";
import { ConnectionError } from "#/pages/client/connection-error";
import type { KeyValueStore } from "#/pages/client/key-value-store";
import { type ConversationRecord, PLACEHOLDER_CONVERSATION_TITLE } from "#/pages/client/records/conversation";
import { RequestError } from "#/pages/client/request-error";
import type { ChatBackend } from "../transport/chat-backend";
import type { Conversation } from "./conversation";
import { ConversationCache } from "./conversation-cache";
import { ConversationList } from "./conversation-list";
import { ConversationRefresher } from "./conversation-refresher";
import { ConversationWriter, type SavedFields, userPatience } from "./conversation-writer";
import { HoldUps } from "./hold-ups";

interface ConversationSyncOptions {
  readonly userId: string;
  readonly backend: ChatBackend;
  /** Tells whether somebody works with a conversation, so that it has to stay. */
  readonly isInUse: (id: string) => boolean;
  /** Hears which conversations are gone. */
  readonly onGone: (ids: readonly string[]) => void;
  readonly cache?: KeyValueStore<unknown>;
  readonly timers: Timers;
}

/** Keeps a user's conversations the same here and at the service: reads them from there, and writes what changes here. */
export class ConversationSync {
  readonly list: ConversationList;
  /** Those whose messages are here. */
  readonly loaded = new ReactiveSet<string>();
  /** Those whose messages are on their way. */
  readonly loading = new ReactiveSet<string>();
  /** Those that the service doesn't have when it is asked for their messages. */
  readonly missing = new ReactiveSet<string>();
  readonly refresher: ConversationRefresher;
  readonly holdUps: HoldUps;

  readonly #options: ConversationSyncOptions;
  readonly #writer: ConversationWriter;
  readonly #cache: ConversationCache;

  constructor(options: ConversationSyncOptions) {
    this.#options = options;
    const { userId, backend, isInUse, cache, timers } = options;
    this.#cache = new ConversationCache(userId, cache);
    this.holdUps = new HoldUps(timers);
    this.#writer = new ConversationWriter({
      backend,
      getConversation: (id) => this.get(id),
      onStored: (summary) => this.#onStored(summary),
      onRetry: (id, error) => this.holdUps.note(id, error),
      timers,
    });
    this.list = new ConversationList({
      userId,
      isUncreated: (id) => this.#writer.isUncreated(id),
      unsaved: (id) => this.#writer.unsaved(id),
      isInUse,
    });
    this.refresher = new ConversationRefresher({
      backend,
      list: this.list,
      cache: this.#cache,
      now: () => timers.now(),
      onLeft: (ids) => this.#drop(ids),
    });
  }

  get(id: string): Conversation | undefined {
    return this.list.conversations.peek(id);
  }

  /** Adds a new conversation. Ends when the service has it too. */
  create(conversation: Conversation): Promise<void> {
    this.list.set(conversation);
    this.loaded.add(conversation.id);
    return this.holdUps.watch(conversation.id, this.#writer.create(conversation.id));
  }

  /** Ends when the service has the conversation and its messages are here, and makes up for what has failed of that. */
  ready(id: string): Promise<void> {
    return this.holdUps.watch(id, this.#makeReady(id));
  }

  /** Fetches the messages of a conversation, once. Tells whether they are there. */
  async load(id: string): Promise<boolean> {
    return this.find(id).catch(() => false);
  }

  /** The same. Answers false when the service has no such conversation, and fails when it can't be asked. */
  async find(id: string): Promise<boolean> {
    return this.loaded.has(id) || this.#load(id);
  }

  /** Lists the sub-sessions of a conversation, once. */
  async loadChildren(parentId: string): Promise<readonly string[]> {
    await this.#writer.ready(parentId);
    await this.refresher.loadChildren(parentId);
    return this.list.childIdsOf(parentId);
  }

  /** Takes a conversation that comes with its messages. */
  take(record: ConversationRecord): void {
    const { conversationId: id, historyRecord, title } = record;
    if (this.loaded.has(id)) {
      // A repair comes long after it was read, when the user may have changed the rest.
      if (historyRecord) this.change(id, { historyRecord });
      if (title?.trim() && this.get(id)?.title === PLACEHOLDER_CONVERSATION_TITLE) this.change(id, { title });
      return;
    }
    this.list.take(record);
    this.loaded.add(id);
    this.loading.delete(id);
    this.missing.delete(id);
  }

  /** Changes a conversation here alone. */
  change(id: string, changes: Partial<Conversation>): void {
    const conversation = this.get(id);
    if (conversation) this.list.set({ ...conversation, ...changes });
  }

  /** Changes a conversation here, and then at the service. */
  save(id: string, { ...changes }: SavedFields): void {
    const { chatTools } = this.get(id) ?? {};
    if (changes.chatTools && chatTools) changes.chatTools = keepHidden(changes.chatTools, chatTools);
    this.change(id, changes);
    this.#writer.save(id, changes);
  }

  /** Saves what could not be saved before. */
  saveAll(): void {
    this.#writer.saveAll();
  }

  async setFavorite(id: string, isFavorite: boolean): Promise<void> {
    const { backend } = this.#options;
    const record = await (isFavorite ? backend.favoriteConversation(id) : backend.unfavoriteConversation(id));
    this.change(id, { isFavorite, favoritedAt: record?.favoritedAt });
    if (record) void this.#cache.update([record]);
  }

  /** Deletes a conversation at the service. */
  async delete(id: string): Promise<void> {
    await this.#writer.settled(id);
    try {
      await this.#options.backend.deleteConversation(id);
    } catch (error) {
      // What could not be created is most likely nowhere but here. Another window may have been faster.
      const isGone = error instanceof RequestError && error.status === 404;
      if (!isGone && !this.#writer.isUncreated(id)) throw error;
    }
  }

  /** Removes a deleted conversation, and its sub-sessions with it. Answers their ids. */
  forget(id: string): readonly string[] {
    const removed = this.list.remove(id);
    this.#drop(removed);
    void this.#cache.update([], removed);
    return removed;
  }

  /** Answers false when the service has no such conversation, and fails when it can't be asked. */
  readonly #load = singleFlight(async (id: string): Promise<boolean> => {
    this.loading.add(id);
    try {
      const isFound = await this.#options.backend.loadConversation(id);
      if (isFound) this.missing.delete(id);
      else {
        this.missing.add(id);
        console.warn("[ConversationStore] Conversation detail not found", id);
      }
      return isFound;
    } catch (error) {
      console.error("[ConversationStore] Failed to load conversation detail", id, error);
      throw error;
    } finally {
      this.loading.delete(id);
    }
  });

  async #makeReady(id: string): Promise<void> {
    await this.#writer.ready(id);
    if (this.loaded.has(id)) return;
    try {
      const { sleep } = this.#options.timers;
      const onRetry = (error: unknown) => this.holdUps.note(id, error);
      if (await retry(() => this.#load(id), { ...userPatience, sleep, onRetry })) return;
    } catch {
      // Each failure has been logged.
    }
    // An answer would not be shown in a conversation whose messages are missing.
    throw new ConnectionError("Connection interrupted while waiting for the conversation");
  }

  #onStored(summary: ConversationRecord): void {
    const conversation = this.get(summary.conversationId);
    // It may have been deleted meanwhile.
    if (!conversation) return;
    // A list that is on its way may not know of it yet.
    this.list.set(conversation);
    void this.#cache.update([summary]);
  }

  #drop(ids: readonly string[]): void {
    for (const id of ids) {
      this.loaded.delete(id);
      this.loading.delete(id);
      this.#writer.forget(id);
    }
    this.#options.onGone(ids);
  }
}
