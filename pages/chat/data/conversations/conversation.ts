import { ReactiveList } from "#/base/reactive-list";
import { timeOf } from "#/base/read-fields";
import type { JsonRecord } from "#/contracts/chat-data/fields";
import {
  type ConversationRecord,
  type HistoryRecord,
  PLACEHOLDER_CONVERSATION_TITLE,
} from "#/pages/client/records/conversation";
import type { AttachmentRef } from "#/pages/client/records/part";
import type { ChatMessage } from "./messages/chat-message";

/** One conversation, as lists and pages show it. A change makes a new record; only `messages` goes on changing. */
export interface Conversation {
  readonly id: string;
  /** When something last happened in it. */
  readonly timestamp: number;
  readonly title: string;
  /** The same list for the conversation's life; empty until the conversation is loaded. */
  readonly messages: ReactiveList<ChatMessage>;
  readonly historyRecord?: HistoryRecord;
  readonly isFavorite?: boolean;
  readonly favoritedAt?: number;
  /** The packages whose tools the conversation uses. */
  readonly chatTools?: readonly string[];
  readonly agentId?: string;
  /** Set on a sub-session, which stands in no list. */
  readonly parentConversationId?: string;
  readonly subConversationType?: ConversationRecord["subConversationType"];
  readonly subSessionMode?: SubSessionMode;
  readonly subSessionMetadata?: JsonRecord;
}

type SubSessionMode = "flow-composer" | "plotly-designer";

/** What a conversation begins with. */
export interface ConversationSetup {
  readonly chatTools?: readonly string[];
  readonly agentId?: string;
}

/** What is put into the sender for the user to go on with. */
export interface SenderPrefill {
  readonly text?: string;
  readonly attachments?: readonly AttachmentRef[];
  /** The agent whose example it is. With another agent it goes again, unless the user has made it their own. */
  readonly exampleOf?: string | undefined;
  /** It was written there before, and comes back without taking the place of what was written since. */
  readonly isReturned?: boolean;
}

/** The conversation that a stored record describes, with what only we know of it. */
export function toConversation(record: ConversationRecord, former?: Conversation): Conversation {
  const { metadata, historyRecord } = record;
  const subSessionMetadata =
    metadata || former?.subSessionMetadata ? { ...former?.subSessionMetadata, ...metadata } : undefined;
  const storedTime = timeOf(metadata?.["timestamp"]) ?? record.createdAt;
  return {
    id: record.conversationId,
    timestamp: Math.max(storedTime, former?.timestamp ?? 0),
    title: chooseTitle(record.title, former?.title),
    messages: former?.messages ?? new ReactiveList(),
    historyRecord: historyRecord ?? former?.historyRecord,
    isFavorite: record.isFavorite,
    favoritedAt: record.favoritedAt,
    chatTools: record.chatTools,
    agentId: record.agentId ?? undefined,
    parentConversationId: record.parentConversationId ?? former?.parentConversationId,
    subConversationType: record.subConversationType ?? former?.subConversationType,
    subSessionMode: toSubSessionMode(subSessionMetadata?.["mode"]) ?? former?.subSessionMode,
    subSessionMetadata,
  };
}

/** A stored record may be older than the title that was given here, but a title is never taken away. */
function chooseTitle(stored: string | undefined, ours = PLACEHOLDER_CONVERSATION_TITLE): string {
  return stored?.trim() && stored !== PLACEHOLDER_CONVERSATION_TITLE ? stored : ours;
}

function toSubSessionMode(mode: unknown): SubSessionMode | undefined {
  return mode === "flow-composer" || mode === "plotly-designer" ? mode : undefined;
}
