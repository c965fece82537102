import type {
  ConversationDetail,
  ConversationRecord,
  ConversationSummary,
} from "#/contracts/chat-data/conversation";
import type { ChatMessageRecord } from "#/contracts/chat-data/message";
import { OwnedRecords } from "../chat-data/owned-records";
import type { CloudContext } from "../service";

/** The users' conversations with their messages. The data service and the replies work on the same records. */
export class Conversations extends OwnedRecords<ConversationRecord> {
  readonly #context: CloudContext;

  constructor(context: CloudContext) {
    super(context, "conversation");
    this.#context = context;
  }

  override create(
    userId: string,
    conversationId: string,
    fields: Omit<ConversationRecord, "userId" | "createdAt" | "updatedAt">,
  ): ConversationRecord {
    if (fields.parentConversationId) this.get(userId, fields.parentConversationId);
    return super.create(userId, conversationId, { ...fields, isRoot: !fields.parentConversationId });
  }

  /** By id, in the order in which they came. */
  messagesOf(userId: string, conversationId: string): Map<string, ChatMessageRecord> {
    this.get(userId, conversationId); // an unknown id must not leave an empty collection behind
    return this.#context.state.collection(`messages-${conversationId}`, userId);
  }

  detailOf(userId: string, conversationId: string): ConversationDetail {
    return {
      conversation: this.get(userId, conversationId),
      messages: [...this.messagesOf(userId, conversationId).values()],
    };
  }

  childrenOf(userId: string, conversationId: string): ConversationRecord[] {
    return [...this.of(userId).values()].filter((each) => each.parentConversationId === conversationId);
  }

  /** The conversation at the top of the tree, whose structured outputs all of it shares. */
  rootOf(userId: string, conversationId: string): ConversationRecord {
    const { parentConversationId } = this.get(userId, conversationId);
    return parentConversationId
      ? this.rootOf(userId, parentConversationId)
      : this.get(userId, conversationId);
  }

  summariesOf(userId: string, records: readonly ConversationRecord[]): ConversationSummary[] {
    const childCounts = new Map<string, number>();
    for (const { parentConversationId: parent } of this.of(userId).values()) {
      if (parent) childCounts.set(parent, (childCounts.get(parent) ?? 0) + 1);
    }
    return records.map((record) => ({
      ...record,
      historyRecord: undefined,
      childCount: childCounts.get(record.conversationId) ?? 0,
    }));
  }

  /** With its messages and children. */
  override delete(userId: string, conversationId: string): { success: true } {
    if (this.of(userId).has(conversationId)) {
      for (const child of this.childrenOf(userId, conversationId)) this.delete(userId, child.conversationId);
      this.messagesOf(userId, conversationId).clear();
    }
    return super.delete(userId, conversationId);
  }
}
