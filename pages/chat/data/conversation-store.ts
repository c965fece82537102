import { cell, derive, deriveWritable, observe, type Readable, type Writable } from "#/base/cell";
import { deriveByKey } from "#/base/derive-by-key";
import { sameItems } from "#/base/equality";
import { emptyFrozenArray } from "#/base/empty-frozen-array";
import { isDefined } from "#/base/is-defined";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { ReactiveList } from "#/base/reactive-list";
import { type ReadableMap, ReactiveMap } from "#/base/reactive-map";
import { ReactiveSet } from "#/base/reactive-set";
import { singleFlight } from "#/base/single-flight";
import { sleep as realSleep, type Sleep } from "#/base/sleep";
import { generateUuid } from "#/base/uuid";
import type { ConversationRecord, ConversationSummary } from "#/contracts/chat-data/conversation";
import type { TodoItem } from "#/contracts/chat-data/part";
import type { ChatAgent } from "./chat-agent";
import type { ChatBackend } from "./chat-backend";
import { ConnectionError } from "./connection-error";
import {
  type AgentProposal,
  type Conversation,
  type ConversationSetup,
  PLACEHOLDER_CONVERSATION_TITLE,
  type SenderPrefill,
} from "./conversation";
import { ConversationCache } from "./conversation-cache";
import { ConversationList } from "./conversation-list";
import { ConversationRefresher } from "./conversation-refresher";
import { ConversationWriter } from "./conversation-writer";
import type { KeyValueStore } from "./key-value-store";
import type { AskUserQuestionRequest } from "./messages/ask-user-request";
import type { ChatMessage } from "./messages/chat-message";
import type { ConversationAccess, ConversationChanges } from "./messages/conversation-access";
import type { OpenWork } from "./messages/open-work";

interface ConversationStoreOptions {
  readonly userId: string;
  readonly backend: ChatBackend;
  readonly findAgent: (agentId: string) => ChatAgent | undefined;
  /** Tells whether a reply is being written in a conversation. */
  readonly isAnswering?: (conversationId: string) => boolean;
  readonly cache?: KeyValueStore<ConversationSummary>;
  readonly now?: () => number;
  readonly sleep?: Sleep;
}

/** So long a deletion shows, however fast it is. */
const shortestDeletionMs = 300;

/** A user's conversations: the list, the open one, and the changes that are on their way to the service. */
export class ConversationStore implements ConversationAccess, Disposable {
  readonly $: {
    /** The open conversation. */
    readonly current$: Readable<string | undefined>;
    readonly conversations: ReadableMap<string, Conversation>;
    /** Without sub-sessions, newest first. */
    readonly rootConversationIds$: Readable<readonly string[]>;
    /** The last one marked stands first. */
    readonly favoriteRootConversationIds$: Readable<readonly string[]>;
    readonly agent$: Readable<ChatAgent | undefined>;
    readonly todoList$: Readable<readonly TodoItem[]>;
    /** The questions that the open conversation waits for. */
    readonly askUserQuestionRequest$: Readable<AskUserQuestionRequest | undefined>;
    /** The messages of the open conversation are on their way. */
    readonly conversationLoading$: Readable<boolean>;
    /** They could not be had. They come once there is a connection, or when the conversation is opened again. */
    readonly conversationUnavailable$: Readable<boolean>;
    readonly deletingConversations$: Readable<ReadonlySet<string>>;
    readonly updatingFavoriteConversations$: Readable<ReadonlySet<string>>;
  };
  readonly $$: {
    /** The tools of the open conversation, or of the next one while none is open. */
    readonly chatTools$: Writable<readonly string[]>;
    /** Likewise the agent. */
    readonly agentId$: Writable<string | undefined>;
    readonly prefillData$: Writable<SenderPrefill | undefined>;
    readonly agentCreationPreview$: Writable<AgentProposal | undefined>;
  };

  readonly #current$ = cell<string | undefined>(undefined);
  /** What the next conversation begins with. */
  readonly #nextSetup$ = cell<ConversationSetup>({});
  /** What the newest turn of each conversation has left to do. */
  readonly #openWork = new ReactiveMap<string, Partial<OpenWork>>();
  /** Those whose messages are here. */
  readonly #loaded = new ReactiveSet<string>();
  readonly #loading = new ReactiveSet<string>();
  readonly #deleting = new ReactiveSet<string>();
  readonly #updatingFavorites = new ReactiveSet<string>();

  readonly #backend: ChatBackend;
  readonly #list: ConversationList;
  readonly #writer: ConversationWriter;
  readonly #cache: ConversationCache;
  readonly #refresher: ConversationRefresher;
  readonly #now: () => number;
  readonly #sleep: Sleep;
  readonly #bag = new DisposableBag();

  constructor(options: ConversationStoreOptions) {
    const { userId, backend, findAgent, isAnswering = () => false, cache, now = Date.now } = options;
    this.#backend = backend;
    this.#now = now;
    this.#sleep = options.sleep ?? realSleep;
    this.#cache = new ConversationCache(userId, cache);
    this.#writer = new ConversationWriter({
      backend,
      getConversation: (id) => this.getConversation(id),
      onStored: (summary) => this.#onStored(summary),
    });
    this.#list = new ConversationList({
      userId,
      isUncreated: (id) => this.#writer.isUncreated(id),
      isUnsaved: (id) => this.#writer.isUnsaved(id),
      isInUse: (id) => id === this.#current$.peek() || isAnswering(id),
    });
    this.#refresher = new ConversationRefresher({
      backend,
      list: this.#list,
      cache: this.#cache,
      now,
      onLeft: (ids) => this.#drop(ids),
    });

    const current$ = this.#current$;
    const ofCurrent = <T>(read: (id: string) => T): T | undefined =>
      current$.value === undefined ? undefined : read(current$.value);
    const setup$ = derive((): ConversationSetup =>
      current$.value === undefined
        ? this.#nextSetup$.value
        : (this.#list.conversations.get(current$.value) ?? {}),
    );
    const agentId$ = deriveWritable(
      () => setup$.value.agentId,
      (agentId) => this.#setUp({ agentId }),
    );
    const openWork$ = derive(() => ofCurrent((id) => this.#openWork.get(id)));
    this.$ = {
      current$,
      conversations: this.#list.conversations,
      rootConversationIds$: this.#list.rootIds$,
      favoriteRootConversationIds$: this.#list.favoriteRootIds$,
      agent$: derive(() => (agentId$.value === undefined ? undefined : findAgent(agentId$.value))),
      todoList$: derive(() => openWork$.value?.todoList ?? emptyFrozenArray),
      askUserQuestionRequest$: derive(() => openWork$.value?.askUserQuestionRequest),
      conversationLoading$: derive(() => ofCurrent((id) => this.#loading.has(id)) ?? false),
      conversationUnavailable$: derive(
        () => ofCurrent((id) => !this.#loading.has(id) && !this.#loaded.has(id)) ?? false,
      ),
      deletingConversations$: this.#deleting,
      updatingFavoriteConversations$: this.#updatingFavorites,
    };
    this.$$ = {
      chatTools$: deriveWritable(
        () => setup$.value.chatTools ?? emptyFrozenArray,
        (chatTools) => this.#setUp({ chatTools }),
        sameItems,
      ),
      agentId$,
      prefillData$: cell(undefined),
      agentCreationPreview$: cell(undefined),
    };

    this.#bag.add(observe(current$, (id) => backend.setWalActiveConversation(id)));
    this.#bag.add(backend.onConnected(() => this.#makeUp()));
  }

  /** Follows one conversation. */
  conversation$(id: string): Readable<Conversation | undefined> {
    return deriveByKey(this.#list.conversations, id);
  }

  getConversation(id: string): Conversation | undefined {
    return this.#list.conversations.peek(id);
  }

  /** Leaves the open conversation. The next one begins with the same tools and agent when `keepSetup` is set. */
  newConversation(keepSetup = false): void {
    const setup = { chatTools: this.$$.chatTools$.peek(), agentId: this.$$.agentId$.peek() };
    this.newAgentConversation(keepSetup ? setup : {});
  }

  newAgentConversation({ chatTools, agentId }: ConversationSetup): void {
    this.#nextSetup$.set({ chatTools, agentId });
    this.#current$.set(undefined);
  }

  /** Opens a new conversation at once. `ready` ends when the service has it too. */
  createConversation(): { readonly id: string; readonly ready: Promise<void> } {
    const id = generateUuid();
    this.#list.set({
      id,
      timestamp: this.#now(),
      title: PLACEHOLDER_CONVERSATION_TITLE,
      messages: new ReactiveList(),
      chatTools: this.$$.chatTools$.peek(),
      agentId: this.$$.agentId$.peek(),
    });
    this.#loaded.add(id);
    const ready = this.#writer.create(id);
    this.#current$.set(id);
    return { id, ready };
  }

  /**
   * The open conversation, or a new one. `ready` ends when the service has it and its messages are here, and makes up for
   * what has failed of that.
   */
  ensureConversation(): { readonly id: string; readonly ready: Promise<void> } {
    const id = this.#current$.peek();
    if (id === undefined || !this.getConversation(id)) return this.createConversation();
    return { id, ready: this.#makeReady(id) };
  }

  /** Shows a conversation at once, and its messages as soon as they are there. */
  async openConversation(id: string): Promise<void> {
    this.#current$.set(id);
    const isLoaded = await this.loadConversation(id);
    if (!isLoaded || this.#current$.peek() !== id) return;
    try {
      await this.#backend.resumeConversationBinding(id);
    } catch (error) {
      console.warn("[ConversationStore] the conversation's events were not asked for", id, error);
    }
  }

  /** Fetches the messages of a conversation, once. Tells whether they are there. */
  async loadConversation(id: string): Promise<boolean> {
    return this.#loaded.has(id) || this.#load(id);
  }

  /** Lists the sub-sessions of a conversation, once. */
  async loadChildConversations(parentId: string): Promise<readonly string[]> {
    await this.#writer.ready(parentId);
    await this.#refresher.loadChildren(parentId);
    return this.#list.childIdsOf(parentId);
  }

  async deleteConversation(id: string): Promise<void> {
    if (this.#deleting.has(id) || !this.#isKnown(id)) return;
    this.#deleting.add(id);
    const startedAt = this.#now();
    try {
      await this.#deleteStored(id);
      await this.#sleep(Math.max(0, startedAt + shortestDeletionMs - this.#now()));
      this.#forget(id);
    } catch (error) {
      console.error("[ConversationStore] Failed to delete conversation in chatDataService", error);
    } finally {
      this.#deleting.delete(id);
    }
  }

  async toggleConversationFavorite(id: string, isFavorite: boolean): Promise<void> {
    if (this.#updatingFavorites.has(id) || !this.#isKnown(id)) return;
    this.#updatingFavorites.add(id);
    try {
      const record = await (isFavorite
        ? this.#backend.favoriteConversation(id)
        : this.#backend.unfavoriteConversation(id));
      const conversation = this.getConversation(id);
      if (conversation) this.#list.set({ ...conversation, isFavorite, favoritedAt: record.favoritedAt });
      void this.#cache.update([record]);
    } catch (error) {
      const action = isFavorite ? "favorite" : "unfavorite";
      console.error(`[ConversationStore] Failed to ${action} conversation`, id, error);
    } finally {
      this.#updatingFavorites.delete(id);
    }
  }

  /** Takes a stored conversation, unless it is neither held nor waited for. Its messages are put into its list next. */
  applyConversationRecord(record: ConversationRecord): void {
    const { conversationId: id, historyRecord } = record;
    if (!this.getConversation(id) && !this.#loading.has(id) && id !== this.#current$.peek()) return;
    // A repair comes long after it was read, when the user may have changed the rest.
    if (this.#loaded.has(id)) return this.updateConversationProperty(id, { historyRecord });
    this.#list.merge([record]);
    this.#loaded.add(id);
    this.#loading.delete(id);
  }

  /** Changes what the messages tell of their conversation. Only a title is sent to the service. */
  updateConversationProperty(id: string, changes: ConversationChanges): void {
    const { title, historyRecord, ...openWork } = changes;
    if (historyRecord) this.#set(id, { historyRecord });
    if (title !== undefined) this.#save(id, { title });
    if (Object.keys(openWork).length > 0 && this.getConversation(id)) {
      this.#openWork.set(id, { ...this.#openWork.peek(id), ...openWork });
    }
  }

  /** Something has happened in the conversation. */
  touchConversation(id: string, timestamp = this.#now()): void {
    const conversation = this.getConversation(id);
    if (conversation && timestamp > conversation.timestamp) this.#save(id, { timestamp });
  }

  addChatTool(packageName: string): void {
    const { chatTools$ } = this.$$;
    if (!chatTools$.peek().includes(packageName)) chatTools$.set([...chatTools$.peek(), packageName]);
  }

  getTodoList(conversationId = this.#current$.value): readonly TodoItem[] {
    const work = conversationId === undefined ? undefined : this.#openWork.get(conversationId);
    return work?.todoList ?? emptyFrozenArray;
  }

  setTodoList(todoList: readonly TodoItem[], conversationId = this.#current$.peek()): void {
    if (conversationId !== undefined) this.updateConversationProperty(conversationId, { todoList });
  }

  prefillSender(prefill: SenderPrefill): void {
    this.$$.prefillData$.set(prefill);
  }

  /** Adds a sub-session, or changes what is known of it. */
  addSubSessionConversation(id: string, fields: SubSessionFields): Conversation {
    const known = Object.fromEntries(
      Object.entries(fields).filter(([, value]) => isDefined(value)),
    ) as SubSessionFields;
    const conversation = {
      timestamp: this.#now(),
      title: PLACEHOLDER_CONVERSATION_TITLE,
      messages: new ReactiveList<ChatMessage>(),
      ...this.getConversation(id),
      ...known,
      id,
    };
    this.#list.set(conversation);
    return conversation;
  }

  /** Forgets a sub-session that was never looked at. */
  removeSubSessionConversation(id: string): void {
    const conversation = this.getConversation(id);
    if (!conversation || this.#loaded.has(id)) return;
    if (conversation.parentConversationId || conversation.subSessionMode === "flow-composer") {
      this.#list.conversations.delete(id);
    }
  }

  /** Brings the list up to date, at most once in five minutes. Until then it shows the conversations of the last time. */
  refreshConversations(): Promise<void> {
    return this.#refresher.refresh();
  }

  refreshFavoriteConversations(): Promise<void> {
    return this.#refresher.refreshFavorites();
  }

  dispose(): void {
    this.#bag.dispose();
  }

  readonly #load = singleFlight(async (id: string): Promise<boolean> => {
    this.#loading.add(id);
    try {
      const isFound = await this.#backend.loadConversation(id);
      if (!isFound) console.warn("[ConversationStore] Conversation detail not found", id);
    } catch (error) {
      console.error("[ConversationStore] Failed to load conversation detail", id, error);
    } finally {
      this.#loading.delete(id);
    }
    return this.#loaded.has(id);
  });

  #onStored(summary: ConversationSummary): void {
    const conversation = this.getConversation(summary.conversationId);
    // It may have been deleted meanwhile.
    if (!conversation) return;
    // A list that is on its way may not know of it yet.
    this.#list.set(conversation);
    void this.#cache.update([summary]);
  }

  /** An answer would not be shown in a conversation whose messages are missing. */
  async #makeReady(id: string): Promise<void> {
    await this.#writer.ready(id);
    if (await this.loadConversation(id)) return;
    throw new ConnectionError("Connection interrupted while waiting for the conversation");
  }

  /** Does what a lost connection has left undone. */
  #makeUp(): void {
    this.#writer.saveAll();
    const id = this.#current$.peek();
    if (id !== undefined && !this.#loaded.has(id)) void this.openConversation(id);
  }

  #isKnown(id: string): boolean {
    if (this.getConversation(id)) return true;
    console.warn(`Conversation with key ${id} does not exist.`);
    return false;
  }

  #set(id: string, changes: Partial<Conversation>): void {
    const conversation = this.getConversation(id);
    if (conversation) this.#list.set({ ...conversation, ...changes });
  }

  #save(id: string, changes: Partial<Conversation>): void {
    this.#set(id, changes);
    this.#writer.save(id);
  }

  /** Changes what the open conversation works with, or the next one. */
  #setUp(changes: ConversationSetup): void {
    const id = this.#current$.peek();
    if (id === undefined) this.#nextSetup$.set({ ...this.#nextSetup$.peek(), ...changes });
    else this.#save(id, changes);
  }

  async #deleteStored(id: string): Promise<void> {
    await this.#writer.settled(id);
    try {
      await this.#backend.deleteConversation(id);
    } catch (error) {
      // What could not be created is most likely nowhere but here.
      if (!this.#writer.isUncreated(id)) throw error;
    }
  }

  #forget(id: string): void {
    const removed = this.#list.remove(id);
    this.#drop(removed);
    void this.#cache.update([], removed);
    if (!removed.some((each) => each === this.#current$.peek())) return;
    const next = this.#list.firstRoot();
    if (next) void this.openConversation(next.id);
    else this.newConversation();
  }

  #drop(ids: readonly string[]): void {
    for (const id of ids) {
      this.#loaded.delete(id);
      this.#loading.delete(id);
    }
    this.#openWork.change([], ids);
  }
}

type SubSessionFields = Partial<Omit<Conversation, "id" | "messages">>;
