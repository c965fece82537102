import { z } from "zod";
import { JsonRecord } from "./fields";

/** A file by its address or its path on the user's machine. */
export const AttachmentRef = z.object({
  url: z.string().optional(),
  path: z.string().optional(),
  name: z.string().optional(),
  /** A MIME type. */
  type: z.string().optional(),
  size: z.number().optional(),
  /** An image that stands within the text instead of beside it. */
  display: z.literal("inline").optional(),
});
export type AttachmentRef = z.infer<typeof AttachmentRef>;

const TodoStatus = z.enum(["not-started", "in-progress", "completed", "error"]);

export const TodoItem = z.object({
  id: z.string(),
  /** What parts name in `activeTodoKey` while this item is worked on. */
  todoKey: z.string(),
  title: z.string().optional(),
  activeTitle: z.string().optional(),
  status: TodoStatus,
});
export type TodoItem = z.infer<typeof TodoItem>;

export const AskUserQuestionItem = z.object({
  question: z.string(),
  header: z.string().optional(),
  options: z.array(z.object({ label: z.string(), description: z.string().optional() })).optional(),
  multiSelect: z.boolean().optional(),
});
export type AskUserQuestionItem = z.infer<typeof AskUserQuestionItem>;

export const AskUserQuestionAnswer = z.object({
  question: z.string(),
  answer: z.union([z.string(), z.array(z.string())]),
});
export type AskUserQuestionAnswer = z.infer<typeof AskUserQuestionAnswer>;

/** Something to look at. `type` decides how `data` is read. */
const PreviewPayload = z.object({
  /** "image", "video", "audio", "markdown", "iframe", "html", "csv", "table", "json", "text" or "text/<language>". */
  type: z.string(),
  data: z.unknown(),
  id: z.string().optional(),
});

/** Any part may belong to a sub-agent's task and to the todo item that was active when it was made. */
const owner = { agentId: z.string().optional(), activeTodoKey: z.string().optional() };

const StartPart = z.object({ kind: z.literal("start"), ...owner });

const TextPart = z.object({
  kind: z.literal("text"),
  /** Only a part with an id can grow by deltas. */
  id: z.string().optional(),
  text: z.string(),
  done: z.boolean().optional(),
  ...owner,
});

const ThinkingPart = z.object({
  kind: z.literal("thinking"),
  id: z.string(),
  text: z.string(),
  done: z.boolean().optional(),
  title: z.string().optional(),
  icon: z.string().optional(),
  defaultExpanded: z.boolean().optional(),
  ...owner,
});

const AttachmentPart = z.object({
  kind: z.literal("attachment"),
  content: z.union([AttachmentRef, z.array(AttachmentRef)]),
  ...owner,
});

const ToolCallPart = z.object({
  kind: z.literal("tool-call"),
  id: z.string(),
  toolName: z.string(),
  status: z.enum(["running", "complete", "error", "aborted"]),
  input: z.unknown().optional(),
  output: z.unknown().optional(),
  metadata: JsonRecord.optional(),
  errorText: z.string().optional(),
  /** Percent. */
  progress: z.number().optional(),
  ...owner,
});

const RequestPart = z.object({
  kind: z.literal("request"),
  id: z.string(),
  name: z.string(),
  /** Questions, or the JSON text of a record that holds them. */
  arguments: z
    .union([
      z.string(),
      z.object({ questions: z.union([z.array(AskUserQuestionItem), AskUserQuestionItem]) }),
    ])
    .optional(),
  done: z.boolean().optional(),
  status: z.enum(["success", "cancelled", "error"]).optional(),
  errorText: z.string().optional(),
  response: z
    .discriminatedUnion("status", [
      z.object({ status: z.literal("complete"), result: z.array(AskUserQuestionAnswer) }),
      z.object({ status: z.literal("failed"), error: z.string() }),
    ])
    .optional(),
  ...owner,
});

const PreviewPart = z.object({
  kind: z.literal("preview"),
  previews: z.record(z.string(), PreviewPayload),
  ...owner,
});

const TodoListPart = z.object({
  kind: z.literal("todo-list"),
  id: z.string().optional(),
  items: z.array(TodoItem),
  ...owner,
});

const SubTaskStartPart = z.object({
  kind: z.literal("sub-task-start"),
  /** The sub-agent's id, which its parts carry as `agentId`. */
  id: z.string(),
  description: z.string().optional(),
  ...owner,
});

const SubTaskCompletePart = z.object({
  kind: z.literal("sub-task-complete"),
  id: z.string().optional(),
  reason: z.string().optional(),
  ...owner,
});

const DeepResearchStartPart = z.object({
  kind: z.literal("deep-research-start"),
  id: z.string(),
  researchId: z.string(),
  description: z.string().optional(),
  ...owner,
});

const DeepResearchStepPart = z.object({
  kind: z.literal("deep-research-part"),
  id: z.string(),
  researchId: z.string(),
  partKind: z.enum(["planning", "answer", "web-query", "web-sites"]),
  status: z.enum(["running", "complete", "aborted", "error"]),
  text: z.string().optional(),
  websites: z
    .array(z.object({ url: z.string(), title: z.string().optional(), description: z.string().optional() }))
    .optional(),
  errorText: z.string().optional(),
  ...owner,
});

const DeepResearchCompletePart = z.object({
  kind: z.literal("deep-research-complete"),
  id: z.string().optional(),
  researchId: z.string(),
  reason: z.enum(["normal", "aborted", "error"]),
  ...owner,
});

const ErrorPart = z.object({ kind: z.literal("error"), errorText: z.string(), ...owner });

const CompletePart = z.object({
  kind: z.literal("complete"),
  reason: z.enum(["normal", "aborted", "error"]),
  abortMessage: z.string().optional(),
  errorText: z.string().optional(),
  ...owner,
});

/** One piece of a message. `kind` decides what else it holds. */
export const ChatPart = z.discriminatedUnion("kind", [
  StartPart,
  TextPart,
  ThinkingPart,
  AttachmentPart,
  ToolCallPart,
  RequestPart,
  PreviewPart,
  TodoListPart,
  SubTaskStartPart,
  SubTaskCompletePart,
  DeepResearchStartPart,
  DeepResearchStepPart,
  DeepResearchCompletePart,
  ErrorPart,
  CompletePart,
]);
export type ChatPart = z.infer<typeof ChatPart>;
export type ChatPartKind = ChatPart["kind"];

/** The part of one kind. */
export type ChatPartOf<Kind extends ChatPartKind> = Extract<ChatPart, { kind: Kind }>;

/** A part as it is stored: any object, so that a part of a newer kind or with more keys comes back as it went in. */
export const StoredPart = z.custom<ChatPart>(
  (value) => typeof value === "object" && value !== null && !Array.isArray(value),
  "a part must be an object",
);
