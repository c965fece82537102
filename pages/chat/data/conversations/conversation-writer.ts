import { withHidden } from "#/base/answers";
import { deepEqual } from "#/base/equality";
import { noop } from "#/base/noop";
import { PacedTask } from "#/base/paced-task";
import { retry } from "#/base/retry";
import type { ProcedureInput } from "#/contracts/chat-data/procedures";
import type { Timers } from "#/pages/client/clock";
import type { ConversationRecord } from "#/pages/client/records/conversation";
import { RequestError } from "#/pages/client/request-error";
import type { ChatBackend } from "../transport/chat-backend";
import type { Conversation } from "./conversation";

/** What the service keeps of a conversation for this client. */
export type SavedFields = Partial<Pick<Conversation, "title" | "timestamp" | "chatTools" | "agentId">>;

interface ConversationWriterOptions {
  readonly backend: Pick<ChatBackend, "createConversation" | "loadConversation" | "updateConversation">;
  readonly getConversation: (id: string) => Conversation | undefined;
  /** Hears what the service has stored. */
  readonly onStored: (summary: ConversationRecord) => void;
  /** Hears why a conversation could not be created at once. */
  readonly onRetry: (id: string, error: unknown) => void;
  readonly timers: Timers;
}

const pauses = { pauseMs: 1000, maxPauseMs: 30_000 };
/** How often to try what a user waits for: for about a minute and a half. */
export const userPatience = { ...pauses, tries: 8 };

/**
 * Brings new conversations and their changes to the service while the user goes on. Only what has changed here is sent,
 * since another window may have changed the rest. What fails stays owed, and is tried again.
 */
export class ConversationWriter {
  readonly #options: ConversationWriterOptions;
  /** Those that the service may not have, each with the creation that runs. */
  readonly #uncreated = new Map<string, Promise<void> | undefined>();
  readonly #unsaved = new Map<string, SavedFields>();
  readonly #saving = new Map<string, PacedTask>();

  constructor(options: ConversationWriterOptions) {
    this.#options = options;
  }

  isUncreated(id: string): boolean {
    return this.#uncreated.has(id);
  }

  /** What has changed here, and is on its way to the service. */
  unsaved(id: string): SavedFields {
    return this.#unsaved.get(id) ?? {};
  }

  /** Ends when the service has the new conversation. */
  create(id: string): Promise<void> {
    return this.#begin(id, (attempt) => (attempt === 1 ? this.#create(id) : this.#createUnlessStored(id)));
  }

  /** Ends when the service has the conversation. A creation that has failed is made up for. */
  ready(id: string): Promise<void> {
    if (!this.#uncreated.has(id)) return Promise.resolve();
    return this.#uncreated.get(id) ?? this.#begin(id, () => this.#createUnlessStored(id));
  }

  /** Ends when no creation of the conversation runs, whatever came of it. */
  async settled(id: string): Promise<void> {
    await this.#uncreated.get(id)?.catch(noop);
  }

  save(id: string, changes: SavedFields): void {
    this.#unsaved.set(id, { ...this.#unsaved.get(id), ...changes });
    this.#saverOf(id).call();
  }

  /** The conversation is gone. */
  forget(id: string): void {
    this.#uncreated.delete(id);
    this.#unsaved.delete(id);
    this.#saving.delete(id);
  }

  /** Tries again what has failed. */
  saveAll(): void {
    for (const id of this.#uncreated.keys()) this.ready(id).catch(noop);
    for (const id of this.#unsaved.keys()) {
      this.#saverOf(id).hurry();
      this.#saverOf(id).call();
    }
  }

  #begin(id: string, create: (attempt: number) => Promise<void>): Promise<void> {
    const { timers, onRetry } = this.#options;
    // It is there already when nothing but the answer was lost.
    const retryable = (error: unknown) => mayPass(error) || (error as RequestError).status === 409;
    const creation = retry(create, {
      ...userPatience,
      sleep: timers.sleep,
      retryable,
      onRetry: (error) => onRetry(id, error),
    });
    this.#uncreated.set(id, creation);
    creation.then(
      () => {
        this.#uncreated.delete(id);
        if (this.#unsaved.has(id)) this.#saverOf(id).call();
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
    if (stored) onStored(stored);
  }

  /** The answer to a creation may have been lost on its way. */
  async #createUnlessStored(id: string): Promise<void> {
    if (!(await this.#options.backend.loadConversation(id))) await this.#create(id);
  }

  #saverOf(id: string): PacedTask {
    let saver = this.#saving.get(id);
    if (!saver) {
      const options = { ...pauses, onlyAfterFailures: true, clock: this.#options.timers };
      saver = new PacedTask(() => this.#saveNewest(id), options);
      this.#saving.set(id, saver);
    }
    return saver;
  }

  async #saveNewest(conversationId: string): Promise<void> {
    await this.settled(conversationId);
    const { backend, getConversation, onStored } = this.#options;
    const changes = this.#unsaved.get(conversationId);
    if (!changes || this.#uncreated.has(conversationId)) return;
    try {
      const updates = updatesOf(changes, getConversation(conversationId));
      const stored = await backend.updateConversation({ conversationId, updates });
      if (stored) onStored(stored);
      const rest = Object.entries(this.unsaved(conversationId)).filter(
        ([field, value]) => !deepEqual(value, changes[field as keyof SavedFields]),
      );
      if (rest.length > 0) this.#unsaved.set(conversationId, Object.fromEntries(rest));
      else this.#unsaved.delete(conversationId);
    } catch (error) {
      console.error("[ConversationStore] Failed to update conversation metadata", conversationId, error);
      if (mayPass(error)) this.#saverOf(conversationId).call();
      throw error;
    }
  }
}

function updatesOf(
  { title, timestamp, chatTools, ...changes }: SavedFields,
  conversation: Conversation | undefined,
): ProcedureInput<"updateConversation">["updates"] {
  return {
    ...(title !== undefined && { title }),
    ...(timestamp !== undefined && { metadata: { ...conversation?.subSessionMetadata, timestamp } }),
    ...(chatTools && { chatTools: [...withHidden(chatTools)] }),
    // An agent that was taken away would come back with the next list.
    ...("agentId" in changes && { agentId: changes.agentId ?? null }),
  };
}

/** What the service has refused, it refuses again. */
function mayPass(error: unknown): boolean {
  return !(error instanceof RequestError) || error.mayPass;
}
