import {
  listReader,
  needed,
  oneOf,
  otherwise,
  type Read,
  recordOf,
  recordReader,
  textOf,
  timeOf,
} from "#/base/read-fields";
import { readPart } from "./part";

/** One stored message. */
export type ChatMessageRecord = Read<typeof readMessage>;
export const readMessage = recordReader({
  messageId: needed(textOf),
  conversationId: otherwise(textOf, ""),
  role: needed(oneOf("assistant", "user")),
  parts: otherwise(listReader(readPart), []),
  /** `turnId` of a user's message, `userMessageId` of a reply. */
  metadata: recordOf,
  createdAt: otherwise(timeOf, 0),
  updatedAt: otherwise(timeOf, 0),
});
