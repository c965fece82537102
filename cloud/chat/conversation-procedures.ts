/*
 * Answers the data procedures about conversations, their messages and their structured outputs.
 * Each handler takes the parsed input and the user's id, and passes that id on, so that the lookup
 * stays among the user's own records. The records themselves live in the context's state, reached
 * through Conversations and StructuredOutputs; nothing is cached here. Lists are filtered and
 * sorted first, then cut to a page, and only that page is turned into summaries.
 */
import type { ConversationRecord } from "#/contracts/chat-data/conversation";
import type { MessageInput } from "#/contracts/chat-data/message";
import { pageOf } from "../chat-data/owned-records";
import type { Procedures } from "../chat-data/procedures";
import { HttpError } from "../http/http-error";
import type { CloudContext } from "../service";
import { Conversations } from "./conversations";
import { StructuredOutputs } from "./structured-outputs";

/**
 * The filters that the plain list and the favorites share.
 */
interface ListQuery {
  readonly agentId?: string;
  readonly includeAllTypes?: boolean;
}

export function conversationProcedures(context: CloudContext) {
  const conversations = new Conversations(context);
  const outputs = new StructuredOutputs(context);

  // Conversations without a parent. Unless all types are asked for, only those without a type
  // pass; a missing agentId lets every agent's through.
  const rootsOf = (userId: string, { agentId, includeAllTypes }: ListQuery): ConversationRecord[] =>
    [...conversations.of(userId).values()].filter(
      (record) =>
        !record.parentConversationId &&
        (includeAllTypes || record.type === undefined) &&
        (agentId === undefined || record.agentId === agentId),
    );

  const addMessage = (userId: string, conversationId: string, input: MessageInput) => {
    const now = context.clock.now();
    const messageId = input.messageId ?? crypto.randomUUID();
    // The order of the spread matters: the input may bring its own times, but it can't replace the
    // ids that follow it.
    const message = { createdAt: now, updatedAt: now, ...input, messageId, conversationId, userId };
    // A message with a known id takes the place of the earlier one and, as in any Map, keeps its
    // position.
    conversations.messagesOf(userId, conversationId).set(messageId, message);
    return message;
  };

  return {
    createConversation: ({ initialMessages = [], ...input }, userId) => {
      // The conversation has to exist before its messages, since messagesOf looks it up first. The
      // initial messages are taken out of the input so that they don't end up in the record.
      conversations.create(userId, input.conversationId, input);
      for (const message of initialMessages) addMessage(userId, input.conversationId, message);
      return conversations.detailOf(userId, input.conversationId);
    },
    getConversation: ({ conversationId }, userId) => conversations.detailOf(userId, conversationId),
    listConversations: (query, userId) => {
      const newestFirst = rootsOf(userId, query).toSorted((a, b) => b.updatedAt - a.updatedAt);
      return conversations.summariesOf(userId, pageOf(newestFirst, query));
    },
    // Children come in the order in which they are stored, not sorted by time as the roots are.
    listChildConversations: ({ parentConversationId, ...page }, userId) =>
      conversations.summariesOf(userId, pageOf(conversations.childrenOf(userId, parentConversationId), page)),
    listFavoriteConversations: (query, userId) => {
      const favorites = rootsOf(userId, query)
        .filter((record) => record.isFavorite)
        .toSorted((a, b) => (b.favoritedAt ?? 0) - (a.favoritedAt ?? 0));
      const items = conversations.summariesOf(userId, pageOf(favorites, query));
      // Counts what lies before and on this page: with skip 20, 10 items and 35 favorites, 30 < 35
      // means there is more.
      return { items, hasMore: (query.skip ?? 0) + items.length < favorites.length };
    },
    favoriteConversation: ({ conversationId }, userId) => {
      // The old time is read first and handed back to the update, so that marking doesn't move the
      // conversation up in a list sorted by updatedAt.
      const { updatedAt } = conversations.get(userId, conversationId); // a mark is no activity
      return conversations.update(userId, conversationId, {
        isFavorite: true,
        favoritedAt: context.clock.now(),
        updatedAt,
      });
    },
    // Keeps updatedAt just as marking does, and clears favoritedAt, by which the favorites are
    // sorted.
    unfavoriteConversation: ({ conversationId }, userId) => {
      const { updatedAt } = conversations.get(userId, conversationId);
      return conversations.update(userId, conversationId, {
        isFavorite: false,
        favoritedAt: undefined,
        updatedAt,
      });
    },
    // One record in gives one summary out, so the first element is there.
    updateConversation: ({ conversationId, updates }, userId) =>
      conversations.summariesOf(userId, [conversations.update(userId, conversationId, updates)])[0]!,
    deleteConversation: ({ conversationId }, userId) => conversations.delete(userId, conversationId),

    appendMessage: ({ conversationId, message }, userId) => addMessage(userId, conversationId, message),
    appendPart: ({ conversationId, messageId, parts }, userId) => {
      const messages = conversations.messagesOf(userId, conversationId);
      const message = messages.get(messageId);
      // Parts are added only to a message that exists; an unknown id is answered with 404 and
      // nothing is stored.
      if (!message) throw new HttpError(404, `There is no message ${messageId}`, "NOT_FOUND");
      const updatedAt = context.clock.now();
      // Stores a new record with a new array instead of pushing to the old one. Setting the same
      // key leaves the message where it was in the conversation.
      messages.set(messageId, { ...message, parts: [...message.parts, ...parts], updatedAt });
      return { messageId, conversationId, updatedAt };
    },

    getStructuredOutput: ({ storeId, outputId }, userId) => outputs.get(userId, storeId, outputId),
    getStructuredOutputByFigureId: ({ storeId, figureId }, userId) =>
      outputs.getByFigure(userId, storeId, figureId),
  } satisfies Partial<Procedures>;
}
