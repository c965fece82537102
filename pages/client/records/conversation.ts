import {
  booleanOf,
  fieldsOf,
  listOf,
  listReader,
  needed,
  numberOf,
  oneOf,
  otherwise,
  type Read,
  recordOf,
  recordReader,
  textOf,
  timeOf,
} from "#/base/read-fields";
import { readMessage } from "./message";

/** Where a conversation's structured outputs are, and which it has. */
export type HistoryRecord = Read<typeof readHistory>;
export const readHistory = recordReader({
  structuredOutputStoreId: textOf,
  structuredOutputs: listReader(
    recordReader({ outputId: needed(textOf), contract: otherwise(textOf, ""), figureId: textOf }),
  ),
});

/** A conversation as the service stores it. Lists leave its history out. */
export type ConversationRecord = Read<typeof readConversation>;
export const readConversation = recordReader({
  conversationId: needed(textOf),
  userId: textOf,
  agentId: textOf,
  chatTools: otherwise(listReader(textOf), []),
  historyRecord: readHistory,
  createdAt: otherwise(timeOf, 0),
  updatedAt: otherwise(timeOf, 0),
  title: textOf,
  metadata: recordOf,
  parentConversationId: textOf,
  /** The task of a child; roots have none. */
  subConversationType: oneOf("chart", "flow"),
  isFavorite: booleanOf,
  favoritedAt: numberOf,
});

/** Stands in the place of a title until there is one. */
export const PLACEHOLDER_CONVERSATION_TITLE = "···";

/** A conversation with all that was said in it. */
export type ConversationDetail = Read<typeof readConversationDetail>;

/** Where messages must be and none can be read, the whole answer can't: the conversation would look empty. */
export function readConversationDetail(value: unknown) {
  const { messages: given = null, ...fields } = fieldsOf(value);
  const conversation = readConversation(fields.conversation);
  const messages = readMessages(given);
  if (!conversation || !messages) return undefined;
  const mustHaveSome = given === null ? hasBegun(conversation) : listOf(given).length > 0;
  return messages.length > 0 || !mustHaveSome ? { conversation, messages } : undefined;
}

const readMessages = listReader(readMessage);

/** The first message gives a conversation its title. Sub-sessions have theirs from the beginning. */
function hasBegun({ title, parentConversationId, metadata }: ConversationRecord): boolean {
  const isTitled = !!title?.trim() && title !== PLACEHOLDER_CONVERSATION_TITLE;
  return isTitled && !parentConversationId && !metadata?.mode;
}
