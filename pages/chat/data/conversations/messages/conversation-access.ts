import type { Readable } from "#/base/cell";
import type { ReactiveList } from "#/base/reactive-list";
import type { ConversationRecord, HistoryRecord } from "#/pages/client/records/conversation";
import type { AttachmentRef } from "#/pages/client/records/part";
import type { ChatMessage } from "./chat-message";
import type { OpenWork } from "./open-work";

/** What the messages need of the conversations that they belong to. */
export interface ConversationAccess {
  readonly $: {
    /** The open conversation. */
    readonly current$: Readable<string | undefined>;
  };
  getConversation(id: string): ConversationOfMessages | undefined;
  /** A conversation, by default the open one, or else a new one that is opened. `ready` fails when the service can't create it. */
  ensureConversation(id?: string): { readonly id: string; readonly ready: Promise<unknown> };
  /**
   * Takes a stored conversation, unless it is neither held nor being loaded. Its messages are put into its list right
   * after.
   */
  applyConversationRecord(record: ConversationRecord): void;
  /** Changes fields of a conversation. Only a title is sent to the service. */
  updateConversationProperty(id: string, changes: ConversationChanges): void;
  /** Something has happened in the conversation now. */
  touchConversation(id: string): void;
  /** Puts a text into the sender. */
  prefillSender(prefill: { readonly text: string; readonly attachments?: readonly AttachmentRef[] }): void;
}

export interface ConversationOfMessages {
  readonly title: string;
  /** The same list for the life of the conversation. */
  readonly messages: ReactiveList<ChatMessage>;
  readonly historyRecord?: HistoryRecord;
  /** Set where the service is asked in other ways. */
  readonly subSessionMode?: unknown;
}

export type ConversationChanges = Partial<OpenWork> & {
  readonly title?: string;
  readonly historyRecord?: HistoryRecord;
};
