import { cell, derive, type Readable, type Writable } from "#/base/cell";
import { type Disposable, DisposableBag } from "#/base/lifetime";
import type { ReactiveList } from "#/base/reactive-list";
import type { Language } from "#/contracts/chat-data/fields";
import type { AiOptions } from "#/contracts/chat-socket";
import type { CallProcedure } from "#/pages/client/call-procedure";
import { onAttention } from "#/pages/client/page-signals";
import type { AttachmentRef } from "#/pages/client/records/part";
import type { User } from "#/pages/client/records/user";
import { ANONYMOUS_USER_ID } from "#/pages/client/user-profile";
import chatDefaults from "#/texts/source/tables/chat-defaults";
import { tableTranslate } from "#/texts/table-translate";
import { generateAgent } from "./agents/agent-generation";
import { BuiltInSkillsChoice } from "./agents/built-in-skills-choice";
import { ChatAgentsStore } from "./agents/chat-agents-store";
import { CloudPackageInfoStore } from "./agents/package-info-store";
import { AISettingsStore } from "./ai-settings-store";
import type { ConversationSetup, SenderPrefill } from "./conversations/conversation";
import { ConversationStore } from "./conversations/conversation-store";
import type { HoldUp } from "./conversations/hold-ups";
import { type CompletionHandle, ChatContainerStore } from "./conversations/messages/chat-container-store";
import type { ChatMessage } from "./conversations/messages/chat-message";
import type { StartCompletionInput } from "./conversations/messages/completion-input";
import { StructuredOutputProjectionStore } from "./conversations/messages/structured-output-projection-store";
import type { ContinueInput } from "./conversations/messages/user-answer";
import { UntakenMessages } from "./conversations/untaken-messages";
import type { ChatBackend } from "./transport/chat-backend";
import { ConnectionNotice } from "./transport/connection-notice";
import type { ContainerMountPoint } from "./transport/method-results";

interface ChatStoreOptions {
  readonly user: User;
  readonly backend: ChatBackend;
  readonly callProcedure: CallProcedure;
  readonly lang$: Readable<Language>;
  readonly mountPoints$: Readable<readonly ContainerMountPoint[]>;
}

/** All that one user's chat stands on. */
export class ChatStore implements Disposable {
  readonly $: {
    /** The messages of the open conversation. */
    readonly conversationMessages$: Readable<ReactiveList<ChatMessage> | undefined>;
    /** Grows with every new conversation that the user begins, also where none was open. */
    readonly newConversationTick$: Readable<number>;
    /** What to tell of the connection to the service, or why that keeps one waiting. */
    readonly serviceNotice$: Readable<"lost" | "restored" | HoldUp | undefined>;
    /** What the tools see of the user's machine. */
    readonly mountPoints$: ChatStoreOptions["mountPoints$"];
  };
  readonly $$: {
    readonly deepSearchEnabled$: Writable<boolean>;
  };
  readonly isAuthenticated: boolean;
  readonly aiSettingsStore: AISettingsStore;
  readonly cloudPackageInfoStore = new CloudPackageInfoStore();
  readonly builtInSkills: BuiltInSkillsChoice;
  readonly untakenMessages: UntakenMessages;
  readonly chatAgentsStore: ChatAgentsStore;
  readonly conversationStore: ConversationStore;
  readonly structuredOutputProjectionStore: StructuredOutputProjectionStore;
  readonly chatContainerStore: ChatContainerStore;
  /** Ends when agents and conversations are up to date, or can't be. Those of the last time are there before. */
  readonly dataLoaded: Promise<unknown>;

  readonly #lang$: Readable<Language>;
  readonly #newConversationTick$ = cell(0);
  readonly #bag = new DisposableBag();

  constructor({ user, backend, callProcedure, lang$, mountPoints$ }: ChatStoreOptions) {
    const userId = user.uid;
    this.#lang$ = lang$;
    this.isAuthenticated = userId !== ANONYMOUS_USER_ID;
    this.aiSettingsStore = this.#bag.add(new AISettingsStore(this.isAuthenticated ? userId : undefined));
    this.untakenMessages = new UntakenMessages(userId);
    this.builtInSkills = new BuiltInSkillsChoice({
      userId,
      callProcedure: this.isAuthenticated ? callProcedure : undefined,
    });
    this.chatAgentsStore = this.#bag.add(
      new ChatAgentsStore({
        userId,
        author: user.username || "unknown",
        backend,
        lang$,
      }),
    );
    this.conversationStore = this.#bag.add(
      new ConversationStore({
        userId,
        backend,
        findAgent: (agentId) => this.chatAgentsStore.$.customAgents.get(agentId),
        isAnswering: (id) => this.chatContainerStore.processingState$.peek(id) !== undefined,
      }),
    );
    this.structuredOutputProjectionStore = new StructuredOutputProjectionStore(() => backend);
    this.chatContainerStore = this.#bag.add(
      new ChatContainerStore({
        backend,
        conversations: this.conversationStore,
        lang$,
        mountPoints$,
        figures: this.structuredOutputProjectionStore,
      }),
    );

    const { current$, conversations, holdUp$ } = this.conversationStore.$;
    const { notice$ } = this.#bag.add(new ConnectionNotice(backend.connected$));
    this.$ = {
      conversationMessages$: derive(() =>
        current$.value === undefined ? undefined : conversations.get(current$.value)?.messages,
      ),
      newConversationTick$: this.#newConversationTick$,
      serviceNotice$: derive(() => notice$.value ?? holdUp$.value),
      mountPoints$,
    };
    this.$$ = { deepSearchEnabled$: cell(false) };

    this.dataLoaded = this.#loadData();
    this.#bag.add(backend.onConnected(() => void this.#loadData()));
    // Nobody tells what has been begun on another device.
    this.#bag.add(onAttention(() => void this.#loadData()));
  }

  /** Leaves the open conversation. The next one begins with the same tools and agent when `keepSetup` is set. */
  newConversation(keepSetup = false): void {
    this.conversationStore.newConversation(keepSetup);
    const { prefillData$ } = this.conversationStore.$$;
    // What has come back to the sender while there was none still waits for one.
    if (!prefillData$.peek()?.isReturned) prefillData$.set(undefined);
    this.#newConversationTick$.value++;
  }

  /** Begins a conversation with an agent, and says something in it when there is a text. */
  newAgentConversation(setup: ConversationSetup, text?: string): void {
    this.conversationStore.newAgentConversation(setup);
    if (text) this.startCompletion({ input: text });
  }

  newAgentConversationWithPrefill(setup: ConversationSetup, prefill: SenderPrefill): void {
    this.newAgentConversation(setup);
    this.conversationStore.$$.prefillData$.set(prefill);
  }

  openConversation(id: string): Promise<void> {
    return this.conversationStore.openConversation(id);
  }

  /** Takes along what was said there and never reached the service. Fails when that refuses; then all stays. */
  async deleteConversation(id: string): Promise<void> {
    await this.conversationStore.deleteConversation(id);
    await this.untakenMessages.forgetConversation(id);
  }

  /** Sends a message in the open conversation, or in a new one. Answers nothing when it is a command. */
  startCompletion(input: StartCompletionInput): CompletionHandle | undefined {
    const { conversationId = this.conversationStore.$.current$.peek() } = input;
    const builtInSkills = this.builtInSkills.takeForMessage(conversationId);
    return this.chatContainerStore.startCompletion({ ...input, builtInSkills }, this.#aiOptions());
  }

  /** The same; ends when the turn has ended, with the id of the user's message. */
  async completion(input: StartCompletionInput): Promise<string | undefined> {
    const sent = this.startCompletion(input);
    await sent?.done;
    return sent?.userMessageId;
  }

  /** Says something in a sub-session as soon as `ready` has ended. What the service refuses returns to the sender there. */
  sayInSubSession(conversationId: string, text: string, ready?: Promise<unknown>): void {
    const id = this.chatContainerStore.sayInSubSession(conversationId, text, ready);
    const { parentConversationId } = this.conversationStore.getConversation(conversationId) ?? {};
    const message = { id, conversationId, parentConversationId, text, attachments: [] };
    this.untakenMessages.add(message, conversationId);
  }

  resendMessage(userMessageId: string): Promise<void> {
    return this.chatContainerStore.resendMessage(userMessageId);
  }

  /** Answers a question that the service has asked in a conversation. Fails when the answer can't be sent. */
  continue(answer: ContinueInput, conversationId?: string): Promise<void> {
    return this.chatContainerStore.continue(answer, conversationId);
  }

  abort(): void {
    this.chatContainerStore.abort();
  }

  /** Sends a message whose images have failed once more. */
  async retryImageGeneration(userMessageId: string): Promise<void> {
    const messages = this.$.conversationMessages$.peek()?.peek() ?? [];
    const parts = messages.find(({ id, role }) => id === userMessageId && role === "user")?.parts$.peek();
    const input = parts
      ?.flatMap((part) => (part.kind === "text" ? part.text : []))
      .join("\n")
      .trim();
    if (!input) return;
    const attachments = parts!.flatMap((part): AttachmentRef[] =>
      part.kind === "attachment" ? [part.content].flat() : [],
    );
    await this.completion({
      input,
      displayInput: tableTranslate(chatDefaults, this.#lang$.peek())("retryImages"),
      displayAttachments: false,
      retryOfUserMessageId: userMessageId,
      retryKind: "image-generation",
      attachments,
      selectedPackages: this.conversationStore.$$.chatTools$.peek(),
      deepSearchEnabled: this.$$.deepSearchEnabled$.peek(),
    });
  }

  /** Has the model design an agent, for the user's consent. Answers whether it did. */
  async proposeAgent(description: string): Promise<boolean> {
    const { backend } = this.chatContainerStore;
    const proposal = await generateAgent(backend, description, this.#lang$.peek());
    if (proposal) this.conversationStore.$$.agentCreationPreview$.set(proposal);
    return proposal !== undefined;
  }

  /** Makes the proposed agent one of the user's, and answers its id. Fails when the service refuses; the proposal stays. */
  async submitAgentCreation(): Promise<string | undefined> {
    const { agentCreationPreview$ } = this.conversationStore.$$;
    const proposal = agentCreationPreview$.peek();
    const agentId = proposal && (await this.chatAgentsStore.createCustomAgent(proposal));
    // Another one may have been proposed meanwhile.
    if (agentCreationPreview$.peek() === proposal) agentCreationPreview$.set(undefined);
    return agentId;
  }

  async installPackage(packageName: string): Promise<void> {
    try {
      await this.chatContainerStore.backend.installPackage(packageName);
    } catch (error) {
      console.error(`Failed to install package ${packageName}:`, error);
    }
  }

  dispose(): void {
    this.#bag.dispose();
  }

  #aiOptions(): AiOptions {
    return { ...this.aiSettingsStore.$.settings$.peek(), language: this.#lang$.peek() };
  }

  /** Does nothing for what was loaded lately, and makes up for what failed. */
  async #loadData(): Promise<void> {
    if (!this.isAuthenticated) return;
    await Promise.all([this.chatAgentsStore.load(), this.conversationStore.refreshConversations()]);
  }
}
