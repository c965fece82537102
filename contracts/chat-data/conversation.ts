/*
 * Checks conversations as they are stored, listed, created, changed and deleted in batches. The
 * schemas for a conversation itself are built with `open`, so keys they don't list survive
 * parsing. ConversationPatch depends on that: a key that may not change has to be still there to
 * be refused.
 */
import { z } from "zod";
import { JsonRecord, open, patch, Time } from "./fields";
import { ChatMessageRecord, MessageInput } from "./message";

/** Where a conversation's structured outputs are, and which it has. */
export const HistoryRecord = open({
  structuredOutputStoreId: z.string().optional(),
  structuredOutputs: z
    .array(z.object({ outputId: z.string(), contract: z.string(), figureId: z.string().optional() }))
    .optional(),
});
export type HistoryRecord = z.infer<typeof HistoryRecord>;

/**
 * Shared by the stored record and the create input, so that both accept the same child tasks.
 */
const SubConversationType = z.enum(["chart", "flow"]);

/** One conversation as the service stores it. */
export const ConversationRecord = open({
  conversationId: z.string(),
  userId: z.string(),
  agentId: z.string().nullish(),
  type: z.literal("subflow_viber").optional(),
  /** Shared by the conversation's whole tree. */
  structuredOutputStoreId: z.string().optional(),
  chatTools: z.array(z.string()),
  historyRecord: HistoryRecord.optional(),
  createdAt: Time,
  updatedAt: Time,
  title: z.string().optional(),
  metadata: JsonRecord.optional(),
  parentConversationId: z.string().nullish(),
  /** The task of a child; roots have none. */
  subConversationType: SubConversationType.optional(),
  isFavorite: z.boolean().optional(),
  favoritedAt: Time.optional(),
  isRoot: z.boolean().optional(),
});
/**
 * Extra keys that `open` lets through are in the parsed value but not in this type. Code that
 * reads one needs a cast, as ConversationPatch does.
 */
export type ConversationRecord = z.infer<typeof ConversationRecord>;

/** A conversation without its history, as writes answer it. */
export const ConversationRecordWithoutHistory = ConversationRecord.omit({ historyRecord: true });

/** A conversation in lists. */
export const ConversationSummary = open({
  ...ConversationRecordWithoutHistory.shape,
  /** The number of direct children. */
  childCount: z.int().min(0).optional(),
});
export type ConversationSummary = z.infer<typeof ConversationSummary>;

export const ConversationDetail = z.object({
  conversation: ConversationRecord,
  messages: z.array(ChatMessageRecord),
});
export type ConversationDetail = z.infer<typeof ConversationDetail>;

/**
 * The two refinements tie parentConversationId to subConversationType: both or neither. A parent
 * "c1" without a type fails the first, the type "chart" without a parent fails the second, and
 * both report at subConversationType.
 */
export const ConversationCreateInput = open({
  conversationId: z.string(),
  agentId: z.string().optional(),
  type: z.literal("subflow_viber").optional(),
  /** Makes the new conversation a child. */
  parentConversationId: z.string().min(1).optional(),
  subConversationType: SubConversationType.optional(),
  chatTools: z.array(z.string()).default([]),
  historyRecord: HistoryRecord.optional(),
  initialMessages: z.array(MessageInput).optional(),
  title: z.string().optional(),
  metadata: JsonRecord.optional(),
})
  .refine((input) => input.parentConversationId === undefined || input.subConversationType !== undefined, {
    path: ["subConversationType"],
    error: "subConversationType is required when parentConversationId is provided",
  })
  .refine((input) => input.parentConversationId !== undefined || input.subConversationType === undefined, {
    path: ["subConversationType"],
    error: "subConversationType is only allowed for child conversations",
  });
export type ConversationCreateInput = z.input<typeof ConversationCreateInput>;

/**
 * An update that names one of these fails instead of losing the key silently. Other unlisted keys
 * pass through, so a new field that must not change has to be added here.
 */
const fixedConversationKeys = [
  "conversationId",
  "userId",
  "createdAt",
  "initialMessages",
  "parentConversationId",
  "subConversationType",
  "deltaNextSeq",
  "deltaCheckpointSeq",
  "deltaModeEnabled",
];

/**
 * For { userId: "u1" } the check in `patch` passes, because `open` kept the key, and the loop
 * below then refuses it. A null agentId counts as a change, since only undefined is ignored.
 */
export const ConversationPatch = patch(
  "conversation",
  open({
    title: z.string().optional(),
    metadata: JsonRecord.optional(),
    agentId: z.string().nullish(),
    chatTools: z.array(z.string()).optional(),
    historyRecord: HistoryRecord.optional(),
    updatedAt: Time.optional(),
  }),
).superRefine((updates, context) => {
  // Goes through the whole list, so one answer names every fixed key that was sent.
  for (const key of fixedConversationKeys) {
    if ((updates as JsonRecord)[key] === undefined) continue;
    context.addIssue({ code: "custom", path: [key], message: `${key} cannot be updated` });
  }
});
export type ConversationPatch = z.input<typeof ConversationPatch>;

export const BatchDeleteInput = z.object({
  conversationIds: z
    .array(z.string())
    .min(1)
    .max(100)
    .superRefine((ids, context) => {
      ids.forEach((id, index) => {
        // indexOf finds the first occurrence, so only the later ones are reported: ["a", "b", "a"]
        // gives one issue, at index 2.
        if (id === "" || ids.indexOf(id) === index) return;
        context.addIssue({ code: "custom", path: [index], message: "conversationId must be unique" });
      });
    }),
});

const Count = z.int().min(0);

/**
 * The schema doesn't compare the counts with each other or with `results`; the code that fills
 * them has to keep them in step.
 */
export const BatchDeleteResult = z.object({
  totalRequested: Count,
  deletedCount: Count,
  notFoundCount: Count,
  failedCount: Count,
  results: z.array(
    z.object({
      conversationId: z.string(),
      success: z.boolean(),
      code: z.enum(["DELETED", "NOT_FOUND", "FAILED"]),
      message: z.string().optional(),
    }),
  ),
});
