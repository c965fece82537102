import { cell, derive, deriveWritable, observe, type Readable, type Writable } from "#/base/cell";
import { deriveByKey } from "#/base/derive-by-key";
import { emptyFrozenArray } from "#/base/empty-frozen-array";
import { sameItems } from "#/base/equality";
import { isDefined } from "#/base/is-defined";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import { ReactiveList } from "#/base/reactive-list";
import { type ReadableMap, ReactiveMap } from "#/base/reactive-map";
import { ReactiveSet } from "#/base/reactive-set";
import type { LoadOptions } from "#/base/throttled-loader";
import { generateUuid } from "#/base/uuid";
import { type Clock, systemClock, Timers } from "#/pages/client/clock";
import type { KeyValueStore } from "#/pages/client/key-value-store";
import { type ConversationRecord, PLACEHOLDER_CONVERSATION_TITLE } from "#/pages/client/records/conversation";
import type { TodoItem } from "#/pages/client/records/part";
import type { AgentProposal, ChatAgent } from "../transport/chat-agent";
import type { ChatBackend } from "../transport/chat-backend";
import { type Conversation, type ConversationSetup, type SenderPrefill } from "./conversation";
import { ConversationSync } from "./conversation-sync";
import type { HoldUp } from "./hold-ups";
import type { AskUserQuestionRequest } from "./messages/ask-user-request";
import type { ChatMessage } from "./messages/chat-message";
import type { ConversationAccess, ConversationChanges } from "./messages/conversation-access";
import type { OpenWork } from "./messages/open-work";
import { createNextSetup, type NextSetup } from "./next-setup";

interface ConversationStoreOptions {
  readonly userId: string;
  readonly backend: ChatBackend;
  readonly findAgent: (agentId: string) => ChatAgent | undefined;
  /** Tells whether a reply is being written in a conversation. */
  readonly isAnswering?: (conversationId: string) => boolean;
  readonly cache?: KeyValueStore<unknown>;
  readonly clock?: Clock;
}

/** So long a deletion shows, however fast it is. */
const shortestDeletionMs = 300;

/** A user's conversations, and the open one among them: what it works with and what it has left to do. */
export class ConversationStore implements ConversationAccess, Disposable {
  readonly $: {
    /** The open conversation. */
    readonly current$: Readable<string | undefined>;
    /** Where the drafts are of what one is about to say: in the open conversation, or in the next one with an agent. */
    readonly draftPlace$: Readable<string | undefined>;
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
    /** There is no such conversation, or none any more. What is said here begins a new one. */
    readonly conversationMissing$: Readable<boolean>;
    /** Why one has to wait in the open conversation, once that takes longer than usual. */
    readonly holdUp$: Readable<HoldUp | undefined>;
    readonly deletingConversations$: Readable<ReadonlySet<string>>;
    readonly updatingFavoriteConversations$: Readable<ReadonlySet<string>>;
  };
  readonly $$: {
    /** The tools of the open conversation, or of the next one while none is open. */
    readonly chatTools$: Writable<readonly string[]>;
    /** Likewise the agent. */
    readonly agentId$: Writable<string | undefined>;
    readonly prefillData$: Writable<SenderPrefill | undefined>;
    /** A proposed agent that waits for the user's consent. */
    readonly agentCreationPreview$: Writable<AgentProposal | undefined>;
  };

  readonly #current$ = cell<string | undefined>(undefined);
  readonly #nextSetup$ = createNextSetup();
  /** What the newest turn of each conversation has left to do. */
  readonly #openWork = new ReactiveMap<string, Partial<OpenWork>>();
  readonly #deleting = new ReactiveSet<string>();
  readonly #updatingFavorites = new ReactiveSet<string>();

  readonly #backend: ChatBackend;
  readonly #stored: ConversationSync;
  readonly #bag = new DisposableBag();
  readonly #timers: Timers;

  constructor(options: ConversationStoreOptions) {
    const { userId, backend, findAgent, isAnswering = () => false, cache, clock = systemClock } = options;
    this.#backend = backend;
    const timers = (this.#timers = this.#bag.add(new Timers(clock)));
    const current$ = this.#current$;
    const stored = (this.#stored = new ConversationSync({
      userId,
      backend,
      isInUse: (id) => id === current$.peek() || isAnswering(id),
      onGone: (ids) => this.#openWork.change([], ids),
      cache,
      timers,
    }));
    const { conversations, rootIds$, favoriteRootIds$ } = stored.list;

    const ofCurrent = <T>(read: (id: string) => T): T | undefined =>
      current$.value === undefined ? undefined : read(current$.value);
    const setup$ = derive((): ConversationSetup =>
      current$.value === undefined ? this.#nextSetup$.value : (conversations.get(current$.value) ?? {}),
    );
    const agentId$ = deriveWritable(
      () => setup$.value.agentId,
      (agentId) => this.#setUp({ agentId }),
    );
    this.$ = {
      current$,
      draftPlace$: derive(() => {
        const { begunWith } = this.#nextSetup$.value;
        return current$.value ?? (begunWith && `__new__:${begunWith}`);
      }),
      conversations,
      rootConversationIds$: rootIds$,
      favoriteRootConversationIds$: favoriteRootIds$,
      agent$: derive(() => (agentId$.value === undefined ? undefined : findAgent(agentId$.value))),
      todoList$: derive(() => this.getTodoList()),
      askUserQuestionRequest$: derive(() => this.getAskUserQuestionRequest()),
      conversationLoading$: derive(() => ofCurrent((id) => stored.loading.has(id)) ?? false),
      conversationUnavailable$: derive(
        () => ofCurrent((id) => !stored.loading.has(id) && !stored.loaded.has(id)) ?? false,
      ),
      conversationMissing$: derive(() => ofCurrent((id) => stored.missing.has(id)) ?? false),
      holdUp$: derive(() => ofCurrent((id) => stored.holdUps.late.get(id))),
      deletingConversations$: this.#deleting.$,
      updatingFavoriteConversations$: this.#updatingFavorites.$,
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
    return deriveByKey(this.#stored.list.conversations, id);
  }

  getConversation(id: string): Conversation | undefined {
    return this.#stored.get(id);
  }

  /** Leaves the open conversation. The next one begins with the same tools and agent when `keepSetup` is set. */
  newConversation(keepSetup = false): void {
    const setup = { chatTools: this.$$.chatTools$.peek(), agentId: this.$$.agentId$.peek() };
    this.#leaveFor(keepSetup ? setup : {});
  }

  newAgentConversation({ chatTools, agentId }: ConversationSetup): void {
    this.#leaveFor({ chatTools, agentId, begunWith: agentId });
  }

  /**
   * Opens a new conversation at once. `ready` ends when the service has it too. One with a title is about that, and has
   * neither the agent nor the tools that were chosen for what one says next.
   */
  createConversation(title?: string): { readonly id: string; readonly ready: Promise<void> } {
    const id = generateUuid();
    const ready = this.#stored.create({
      id,
      timestamp: this.#timers.now(),
      title: title ?? PLACEHOLDER_CONVERSATION_TITLE,
      messages: new ReactiveList(),
      chatTools: title === undefined ? this.$$.chatTools$.peek() : [],
      // One that was deleted since it was chosen is shown nowhere.
      agentId: title === undefined ? this.$.agent$.peek()?.agentId : undefined,
    });
    this.#current$.set(id);
    return { id, ready };
  }

  /**
   * The open conversation, or a new one. `ready` ends when the service has it and its messages are here, and makes up for
   * what has failed of that.
   */
  ensureConversation(id = this.#current$.peek()): { readonly id: string; readonly ready: Promise<void> } {
    if (id === undefined || !this.getConversation(id) || this.#stored.missing.has(id)) {
      return this.createConversation();
    }
    return { id, ready: this.#stored.ready(id) };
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
  loadConversation(id: string): Promise<boolean> {
    return this.#stored.load(id);
  }

  /** The same. Answers false when there is no such conversation, and fails when the service can't be asked. */
  findConversation(id: string): Promise<boolean> {
    return this.#stored.find(id);
  }

  /** Lists the sub-sessions of a conversation, once. */
  loadChildConversations(parentId: string): Promise<readonly string[]> {
    return this.#stored.loadChildren(parentId);
  }

  /** Fails when the service refuses; then the conversation stays. */
  async deleteConversation(id: string): Promise<void> {
    if (this.#deleting.has(id) || !this.#isKnown(id)) return;
    this.#deleting.add(id);
    const startedAt = this.#timers.now();
    try {
      await this.#stored.delete(id);
      await this.#timers.sleep(Math.max(0, startedAt + shortestDeletionMs - this.#timers.now()));
      this.#leave(this.#stored.forget(id));
    } catch (error) {
      console.error("[ConversationStore] Failed to delete conversation in chatDataService", error);
      throw error;
    } finally {
      this.#deleting.delete(id);
    }
  }

  /** Fails when the service refuses; then the conversation stays as it is. */
  async toggleConversationFavorite(id: string, isFavorite: boolean): Promise<void> {
    if (this.#updatingFavorites.has(id) || !this.#isKnown(id)) return;
    this.#updatingFavorites.add(id);
    try {
      await this.#stored.setFavorite(id, isFavorite);
    } catch (error) {
      const action = isFavorite ? "favorite" : "unfavorite";
      console.error(`[ConversationStore] Failed to ${action} conversation`, id, error);
      throw error;
    } finally {
      this.#updatingFavorites.delete(id);
    }
  }

  /** Takes a stored conversation, unless it is neither held nor waited for. Its messages are put into its list next. */
  applyConversationRecord(record: ConversationRecord): void {
    const { conversationId: id } = record;
    const isAwaited = this.#stored.loading.has(id) || id === this.#current$.peek();
    if (isAwaited || this.getConversation(id)) this.#stored.take(record);
  }

  /** Changes what the messages tell of their conversation. Only a title is sent to the service. */
  updateConversationProperty(id: string, changes: ConversationChanges): void {
    const { title, historyRecord, ...openWork } = changes;
    if (historyRecord) this.#stored.change(id, { historyRecord });
    if (title !== undefined) this.#stored.save(id, { title });
    if (Object.keys(openWork).length > 0 && this.getConversation(id)) {
      this.#openWork.set(id, { ...this.#openWork.peek(id), ...openWork });
    }
  }

  /** Something has happened in the conversation. */
  touchConversation(id: string, timestamp = this.#timers.now()): void {
    const conversation = this.getConversation(id);
    if (conversation && timestamp > conversation.timestamp) this.#stored.save(id, { timestamp });
  }

  addChatTool(packageName: string): void {
    const { chatTools$ } = this.$$;
    if (!chatTools$.peek().includes(packageName)) chatTools$.set([...chatTools$.peek(), packageName]);
  }

  getTodoList(conversationId = this.#current$.value): readonly TodoItem[] {
    return this.#openWork.get(conversationId ?? "")?.todoList ?? emptyFrozenArray;
  }

  getAskUserQuestionRequest(conversationId = this.#current$.value): AskUserQuestionRequest | undefined {
    return this.#openWork.get(conversationId ?? "")?.askUserQuestionRequest;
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
      timestamp: this.#timers.now(),
      title: PLACEHOLDER_CONVERSATION_TITLE,
      messages: new ReactiveList<ChatMessage>(),
      ...this.getConversation(id),
      ...known,
      id,
    };
    this.#stored.list.set(conversation);
    return conversation;
  }

  /** Forgets a sub-session that was never looked at. */
  removeSubSessionConversation(id: string): void {
    const conversation = this.getConversation(id);
    if (!conversation || this.#stored.loaded.has(id)) return;
    if (conversation.parentConversationId || conversation.subSessionMode === "flow-composer") {
      this.#stored.list.conversations.delete(id);
    }
  }

  /**
   * Brings the list up to date, at most once in five minutes unless it is forced. Until then it shows the conversations of
   * the last time. Answers why that failed, if it did.
   */
  refreshConversations(options?: LoadOptions): Promise<unknown> {
    return this.#stored.refresher.refresh(options);
  }

  refreshFavoriteConversations(options?: LoadOptions): Promise<unknown> {
    return this.#stored.refresher.refreshFavorites(options);
  }

  dispose(): void {
    this.#bag.dispose();
  }

  /** Does what a lost connection has left undone. */
  #makeUp(): void {
    this.#stored.saveAll();
    const id = this.#current$.peek();
    if (id !== undefined && !this.#stored.loaded.has(id)) void this.openConversation(id);
  }

  #isKnown(id: string): boolean {
    if (this.getConversation(id)) return true;
    console.warn(`Conversation with key ${id} does not exist.`);
    return false;
  }

  /** Changes what the open conversation works with, or the next one. */
  #setUp(changes: ConversationSetup): void {
    const id = this.#current$.peek();
    if (id === undefined) this.#nextSetup$.set({ ...this.#nextSetup$.peek(), ...changes });
    else this.#stored.save(id, changes);
  }

  #leaveFor(setup: NextSetup): void {
    this.#nextSetup$.set(setup);
    this.#current$.set(undefined);
  }

  /** Opens another conversation when the open one is gone. */
  #leave(gone: readonly string[]): void {
    if (!gone.some((id) => id === this.#current$.peek())) return;
    const next = this.#stored.list.firstRoot();
    if (next) void this.openConversation(next.id);
    else this.newConversation();
  }
}

type SubSessionFields = Partial<Omit<Conversation, "id" | "messages">>;
