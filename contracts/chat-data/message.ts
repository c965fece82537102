/*
 * Checks messages as stored and as sent, and the steps by which a single part changes. Parts go
 * through StoredPart, which asks only that each be an object, so their fields come through unread,
 * while unlisted keys of the message itself are dropped.
 */
import { z } from "zod";
import { JsonRecord, patch, Time } from "./fields";
import { StoredPart } from "./part";

const MessageRole = z.enum(["assistant", "user"]);

/** One stored message. */
export const ChatMessageRecord = z.object({
  messageId: z.string(),
  conversationId: z.string(),
  role: MessageRole,
  userId: z.string(),
  parts: z.array(StoredPart),
  /** `turnId` of a user's message, `userMessageId` of a reply. */
  metadata: JsonRecord.nullish(),
  createdAt: Time,
  updatedAt: Time,
});
export type ChatMessageRecord = z.infer<typeof ChatMessageRecord>;

/**
 * Ids and times may be missing here but not in ChatMessageRecord, so they must be filled in before
 * the message is answered as a record.
 */
export const MessageInput = z.object({
  messageId: z.string().optional(),
  role: MessageRole,
  parts: z.array(StoredPart),
  metadata: JsonRecord.nullish(),
  conversationId: z.string().optional(),
  createdAt: Time.optional(),
  updatedAt: Time.optional(),
});
export type MessageInput = z.infer<typeof MessageInput>;

/**
 * Unlisted keys are dropped before the check for emptiness: { messageId: "m1" } becomes {} and is
 * refused.
 */
export const MessagePatch = patch(
  "message",
  z.object({
    role: MessageRole.optional(),
    userId: z.string().optional(),
    parts: z.array(StoredPart).optional(),
    metadata: JsonRecord.optional(),
    createdAt: Time.optional(),
    updatedAt: Time.optional(),
  }),
);

export const MessageStamp = z.object({ messageId: z.string(), conversationId: z.string(), updatedAt: Time });

/** One step of a part's growth. */
export const MessagePartDelta = z.discriminatedUnion("op", [
  z.object({ op: z.literal("create"), partId: z.string(), payload: JsonRecord }),
  z.object({ op: z.literal("textAppend"), partId: z.string(), payload: z.object({ delta: z.string() }) }),
  z.object({ op: z.literal("update"), partId: z.string(), payload: JsonRecord }),
  z.object({ op: z.literal("complete"), partId: z.string(), payload: JsonRecord.default({}) }),
  z.object({ op: z.literal("remove"), partId: z.string(), payload: JsonRecord.default({}) }),
]);
/**
 * This is the type after parsing, so `payload` is present even where a sender left it out of
 * "complete" or "remove".
 */
export type MessagePartDelta = z.infer<typeof MessagePartDelta>;

const Count = z.int().min(0);

export const DeltaBatchResult = z.object({
  assignedSeqRange: z.object({ from: Count, to: Count }),
  deltaCheckpointSeq: Count,
});

/** Changes to the fields of one part. */
export const PartUpdateOps = z.object({
  set: JsonRecord.optional(),
  push: JsonRecord.optional(),
  pull: JsonRecord.optional(),
});
/**
 * All three may be absent here; the rule that one must be given is added by updatePart in the
 * service contract.
 */
export type PartUpdateOps = z.infer<typeof PartUpdateOps>;
