import { z } from "zod";
import { HistoryRecord } from "./chat-data/conversation";
import { JsonRecord, Language } from "./chat-data/fields";
import { AskUserQuestionAnswer, AttachmentRef, StoredPart } from "./chat-data/part";
import { BuiltInSkillsConfig } from "./chat-data/skill";

// The chat service speaks JSON-RPC 2.0 in text frames over one web socket.

const Seq = z.int();

/** The place of an event in its conversation's stream. Only events that can be replayed have one. */
export const ReplayMeta = z.object({ seq: Seq, eventId: z.string(), emittedAt: z.number().optional() });
export type ReplayMeta = z.infer<typeof ReplayMeta>;

/** What a user message carries besides its parts. */
const UserMessageMetadata = z.object({
  /** -1 until the service has counted the message. */
  turnId: z.number().optional(),
  retryOfUserMessageId: z.string().optional(),
  retryKind: z.string().optional(),
});

const parts = z.array(StoredPart);

/** A message as the stream carries it. */
export const WireChatMessage = z.discriminatedUnion("role", [
  z.object({
    id: z.string(),
    role: z.literal("user"),
    metadata: UserMessageMetadata.optional(),
    parts: parts.optional(),
  }),
  z.object({
    id: z.string(),
    role: z.literal("assistant"),
    /** The message that this one answers. */
    userMessageId: z.string().optional(),
    parts: parts.optional(),
  }),
]);
export type WireChatMessage = z.infer<typeof WireChatMessage>;

/** Text to append to a part that has arrived before. */
const PartDelta = z.object({
  messageId: z.string(),
  partId: z.string(),
  kind: z.enum(["text", "thinking"]),
  delta: z.string(),
});

function ofConversation<Data extends z.ZodType>(data: Data) {
  return z.object({
    /** Without it, the conversation that the client has open is meant. */
    conversationId: z.string().optional(),
    data,
    meta: ReplayMeta.optional(),
  });
}

const history = z.object({ history: HistoryRecord });

/** What the service sends unasked: the name of each notification and its params. */
export const chatNotifications = {
  message: ofConversation(WireChatMessage),
  part: ofConversation(z.object({ messageId: z.string(), part: StoredPart })),
  delta: ofConversation(PartDelta),
  summary: ofConversation(history),
  historyUpdated: ofConversation(history),
  /** This message and all after it are gone. */
  clearMessages: ofConversation(z.object({ fromMessageId: z.string() })),
  projectFilesUpdated: z.object({ projectId: z.string() }),
  connected: z.unknown(),
};
export type ChatNotificationName = keyof typeof chatNotifications;
export type ChatNotificationParams<Name extends ChatNotificationName> = z.infer<
  (typeof chatNotifications)[Name]
>;

/** How far a client has received a conversation's stream; -1 is nothing yet. */
const StreamCursor = z.object({ conversationId: z.string(), lastSeq: Seq });
export type StreamCursor = z.infer<typeof StreamCursor>;

const StreamAck = z.object({ conversationId: z.string(), seq: Seq });
export type StreamAck = z.infer<typeof StreamAck>;

/** What was replayed of one conversation. The events themselves come as ordinary notifications. */
export const ReplayedRange = z.object({
  conversationId: z.string(),
  fromSeq: Seq,
  toSeq: Seq,
  count: z.int().min(0),
  /** The service no longer holds all that came after the cursor. */
  truncated: z.boolean().optional(),
  streamState: z.enum(["completed", "active"]).optional(),
  lastCompletedUserMessageId: z.string().optional(),
  activeUserMessageId: z.string().optional(),
});
export type ReplayedRange = z.infer<typeof ReplayedRange>;

export const AiOptions = z.object({
  modelId: z.string().optional(),
  systemPrompt: z.string().optional(),
  temperature: z.number().optional(),
  topP: z.number().optional(),
  maxOutputTokens: z.number().optional(),
  language: z.string().optional(),
});
export type AiOptions = z.infer<typeof AiOptions>;

export const CompletionInput = z.object({
  userMessageId: z.string(),
  input: z.string(),
  attachments: z.array(AttachmentRef.extend({ role: z.literal("user") })).optional(),
  conversationId: z.string(),
  aiOptions: AiOptions.optional(),
  /** Left out when all are allowed. */
  builtInSkills: BuiltInSkillsConfig.optional(),
  globalVariables: z
    .object({
      selectedPackages: z.array(z.string()),
      allowedDirectoryPaths: z.array(z.string()),
      jinaAccessLevel: z.literal("search-only"),
      zavikAccessLevel: z.enum(["full-access", "disabled"]),
      deepResearchMode: z.enum(["open", "disabled"]),
    })
    .optional(),
});
export type CompletionInput = z.infer<typeof CompletionInput>;

/** A user's message with the parts it has now. */
const PlainUserMessage = z.object({
  id: z.string(),
  role: z.literal("user"),
  metadata: UserMessageMetadata.optional(),
  parts,
});

/** A folder of the user's machine and where tools find it. */
export const ContainerMountPoint = z.object({
  hostPath: z.string(),
  containerPath: z.string(),
  containerDirName: z.string(),
});
export type ContainerMountPoint = z.infer<typeof ContainerMountPoint>;

function method<Params extends z.ZodType, Result extends z.ZodType>(params: Params, result: Result) {
  return { params, result };
}

/** Sent without a "params" member. */
const none = z.undefined();
const ignored = z.unknown();
const byConversation = z.object({ conversationId: z.string() });

/** What a client may ask: the name of each method, its params and its result. */
export const chatMethods = {
  ping: method(none, ignored),

  "chat.resumeStream": method(
    z.object({ cursors: z.array(StreamCursor) }),
    z.object({ replayed: z.array(ReplayedRange) }),
  ),
  "chat.ackStream": method(z.object({ acks: z.array(StreamAck) }), ignored),

  /** Answered when the turn has ended. */
  "chat.completion": method(CompletionInput, ignored),
  /** Answered when the turn has ended. */
  "chat.resendMessage": method(
    z.object({
      userMessage: PlainUserMessage,
      conversationId: z.string(),
      historyRecord: HistoryRecord.optional(),
      aiOptions: AiOptions.optional(),
    }),
    ignored,
  ),
  /** Answers a question that the service asked in mid-turn. */
  "chat.continue": method(
    z.object({
      conversationId: z.string(),
      messageId: z.string(),
      /** As it was before the answer. */
      requestPart: StoredPart,
      payload: z.discriminatedUnion("type", [
        z.object({ type: z.literal("success"), payload: z.array(AskUserQuestionAnswer) }),
        z.object({ type: z.literal("error"), error: z.string() }),
      ]),
    }),
    ignored,
  ),
  "chat.abort": method(z.object({ messageId: z.string(), abortMessage: z.string() }), ignored),

  "chat.generateText": method(
    z.object({ prompt: z.string(), maxOutputTokens: z.number().optional() }),
    z.string(),
  ),

  "chat.setMountPoints": method(z.object({ mountPoints: z.array(ContainerMountPoint) }), ignored),
  "chat.getMountPoints": method(none, z.array(ContainerMountPoint)),

  "chat.installPackage": method(z.object({ packageName: z.string() }), ignored),
  "chat.refreshAllPackages": method(none, ignored),
  "chat.preloadSkills": method(none, z.object({ status: z.string() })),
  "chat.downloadSkillPackage": method(ignored, ignored),
  "chat.unloadExternalSkills": method(
    z.object({ conversationId: z.string(), unloadParams: ignored }),
    z.object({ unloaded: z.array(z.string()), missing: z.array(z.string()) }),
  ),

  "chat.generateSubFlow": method(byConversation.extend({ aiOptions: AiOptions.optional() }), ignored),
  "chat.createSubSession": method(
    z.object({
      mode: z.enum(["flow-composer", "plotly-designer"]),
      projectId: z.string().optional(),
      title: z.string().optional(),
      mainConversationId: z.string(),
      language: Language.optional(),
      /** The sub-session to take up again. */
      conversationId: z.string().nullish(),
    }),
    byConversation,
  ),
  "chat.destroySubSession": method(byConversation, ignored),
  /** Answered when the turn has ended. */
  "chat.subSessionInput": method(
    byConversation.extend({ content: z.string(), userMessageId: z.string() }),
    ignored,
  ),
  "chat.subSessionAbort": method(byConversation.extend({ abortMessage: z.string().optional() }), ignored),
  "chat.syncPlotlySubSessionFigure": method(JsonRecord, ignored),
};
export type ChatMethodName = keyof typeof chatMethods;
export type ChatMethodParams<Name extends ChatMethodName> = z.input<(typeof chatMethods)[Name]["params"]>;
export type ChatMethodResult<Name extends ChatMethodName> = z.output<(typeof chatMethods)[Name]["result"]>;

export const JsonRpcRequest = z.object({
  jsonrpc: z.literal("2.0"),
  id: z.int(),
  method: z.string(),
  params: z.unknown().optional(),
});
export type JsonRpcRequest = z.infer<typeof JsonRpcRequest>;
