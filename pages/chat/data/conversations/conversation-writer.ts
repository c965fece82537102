import { deepEqual } from "#/base/equality";
import { noop } from "#/base/noop";
import type { ConversationSummary } from "#/contracts/chat-data/conversation";
import type { ChatBackend } from "../transport/chat-backend";
import type { Conversation } from "./conversation";

interface ConversationWriterOptions {
  readonly backend: Pick<ChatBackend, "createConversation" | "loadConversation" | "updateConversation">;
  readonly getConversation: (id: string) => Conversation | undefined;
  /** Hears what the service has stored. */
  readonly onStored: (summary: ConversationSummary) => void;
}

/**
 * Brings new conversations and their changes to the service while the user goes on. One request a conversation at a
 * time; the last state wins, and what fails stays owed.
 */
export class ConversationWriter {
  readonly #options: ConversationWriterOptions;
  /** Those that the service may not have, each with the creation that runs. */
  readonly #uncreated = new Map<string, Promise<void> | undefined>();
  readonly #unsaved = new Set<string>();
  readonly #saving = new Set<string>();

  constructor(options: ConversationWriterOptions) {
    this.#options = options;
  }

  isUncreated(id: string): boolean {
    return this.#uncreated.has(id);
  }

  /** Tells whether the conversation has changes that the service doesn't have. */
  isUnsaved(id: string): boolean {
    return this.#uncreated.has(id) || this.#unsaved.has(id);
  }

  /** Ends when the service has the new conversation. */
  create(id: string): Promise<void> {
    return this.#begin(id, this.#create(id));
  }

  /** Ends when the service has the conversation. A creation that has failed is made up for. */
  ready(id: string): Promise<void> {
    if (!this.#uncreated.has(id)) return Promise.resolve();
    return this.#uncreated.get(id) ?? this.#begin(id, this.#createUnlessStored(id));
  }

  /** Ends when no creation of the conversation runs, whatever came of it. */
  async settled(id: string): Promise<void> {
    await this.#uncreated.get(id)?.catch(noop);
  }

  save(id: string): void {
    this.#unsaved.add(id);
    void this.#saveNewest(id);
  }

  /** Tries again what has failed. */
  saveAll(): void {
    for (const id of this.#unsaved) void this.#saveNewest(id);
  }

  #begin(id: string, creation: Promise<void>): Promise<void> {
    this.#uncreated.set(id, creation);
    creation.then(
      () => {
        this.#uncreated.delete(id);
        if (this.#unsaved.has(id)) void this.#saveNewest(id);
      },
      (error: unknown) => {
        this.#uncreated.set(id, undefined);
        console.error("[ConversationStore] Failed to create conversation in chatDataService", error);
      },
    );
    return creation;
  }

  async #create(id: string): Promise<void> {
    const { backend, getConversation, onStored } = this.#options;
    const conversation = getConversation(id);
    if (!conversation) return;
    const { title, timestamp, agentId, chatTools = [] } = conversation;
    const { conversation: stored } = await backend.createConversation({
      conversationId: id,
      agentId,
      chatTools: [...chatTools],
      title,
      metadata: { timestamp },
    });
    onStored(stored);
  }

  /** The answer to a creation may have been lost on its way. */
  async #createUnlessStored(id: string): Promise<void> {
    if (!(await this.#options.backend.loadConversation(id))) await this.#create(id);
  }

  async #saveNewest(id: string): Promise<void> {
    if (this.#saving.has(id)) return;
    this.#saving.add(id);
    await this.settled(id);
    for (let saved: ConversationUpdates | undefined; this.#unsaved.has(id) && !this.#uncreated.has(id);) {
      const conversation = this.#options.getConversation(id);
      const updates = conversation && updatesOf(conversation);
      if (!updates || deepEqual(updates, saved)) this.#unsaved.delete(id);
      else if (await this.#store(id, updates)) saved = updates;
      else break;
    }
    this.#saving.delete(id);
  }

  async #store(conversationId: string, updates: ConversationUpdates): Promise<boolean> {
    const { backend, onStored } = this.#options;
    try {
      onStored(await backend.updateConversation({ conversationId, updates }));
      return true;
    } catch (error) {
      console.error("[ConversationStore] Failed to update conversation metadata", conversationId, error);
      return false;
    }
  }
}

type ConversationUpdates = ReturnType<typeof updatesOf>;

function updatesOf({ title, timestamp, chatTools, agentId, subSessionMetadata }: Conversation) {
  return {
    title,
    metadata: { ...subSessionMetadata, timestamp },
    ...(chatTools && { chatTools: [...chatTools] }),
    // An agent that was taken away would come back with the next list.
    agentId: agentId ?? null,
  };
}
