import { tryParseJson } from "#/base/json";
import {
  anythingOf,
  booleanOf,
  either,
  kindReader,
  listReader,
  needed,
  numberOf,
  oneOf,
  otherwise,
  type Read,
  recordOf,
  recordReader,
  tableReader,
  textOf,
} from "#/base/read-fields";

/** A file by its address or its path on the user's machine. */
export type AttachmentRef = Read<typeof readAttachment>;
export const readAttachment = recordReader({
  url: textOf,
  path: textOf,
  name: textOf,
  /** A MIME type. */
  type: textOf,
  size: numberOf,
  /** An image that stands within the text instead of beside it. */
  display: oneOf("inline"),
});

export type TodoItem = Read<typeof readTodoItem>;
export type TodoStatus = TodoItem["status"];
const todoStatus = oneOf("not-started", "in-progress", "completed", "error");
const readTodoItem = recordReader({
  id: needed(textOf),
  /** What parts name in `activeTodoKey` while this item is worked on. */
  todoKey: otherwise(textOf, ""),
  title: textOf,
  activeTitle: textOf,
  status: otherwise(todoStatus, "not-started"),
});

/** What a tool tells of an item, if anything. */
export type ToldTodoItem = Read<typeof readToldTodoItem>;
export const readToldTodoItem = recordReader({
  todoKey: needed(textOf),
  title: textOf,
  activeTitle: textOf,
  status: todoStatus,
});

export type AskUserQuestionItem = Read<typeof readQuestion>;
const readQuestion = recordReader({
  question: otherwise(textOf, ""),
  header: textOf,
  options: listReader(recordReader({ label: needed(textOf), description: textOf })),
  multiSelect: booleanOf,
});
const readQuestions = recordReader({ questions: needed(either(readQuestion, listReader(readQuestion))) });

export type AskUserQuestionAnswer = Read<typeof readQuestionAnswer>;
const readQuestionAnswer = recordReader({
  question: needed(textOf),
  answer: needed(either(textOf, listReader(textOf))),
});

/** Something to look at. `type` decides how `data` is read. */
export type PreviewPayload = Read<typeof readPreview>;
export const readPreview = recordReader({
  /** "image", "video", "audio", "markdown", "iframe", "html", "csv", "table", "json", "text" or "text/<language>". */
  type: needed(textOf),
  data: needed(anythingOf),
  id: textOf,
});

/** Any part may belong to a sub-agent's task and to the todo item that was active when it was made. */
const owner = { agentId: textOf, activeTodoKey: textOf };

/** Parts of newer kinds stay where they are, unseen, and go back as they came. */
export const readPart = kindReader(
  "kind",
  {
    start: owner,
    text: {
      /** Only a part with an id can grow by deltas. */
      id: textOf,
      text: otherwise(textOf, ""),
      done: booleanOf,
      ...owner,
    },
    thinking: {
      id: otherwise(textOf, ""),
      text: otherwise(textOf, ""),
      done: booleanOf,
      title: textOf,
      icon: textOf,
      defaultExpanded: booleanOf,
      ...owner,
    },
    attachment: {
      content: needed(either(readAttachment, listReader(readAttachment))),
      ...owner,
    },
    "tool-call": {
      id: otherwise(textOf, ""),
      toolName: otherwise(textOf, ""),
      status: otherwise(oneOf("running", "complete", "error", "aborted"), "complete"),
      input: anythingOf,
      output: anythingOf,
      metadata: recordOf,
      errorText: textOf,
      /** Percent. */
      progress: numberOf,
      ...owner,
    },
    request: {
      id: otherwise(textOf, ""),
      name: otherwise(textOf, ""),
      /** Questions, or the JSON text of a record that holds them. */
      arguments: either(textOf, readQuestions),
      done: booleanOf,
      status: oneOf("success", "cancelled", "error"),
      errorText: textOf,
      response: kindReader("status", {
        complete: { result: otherwise(listReader(readQuestionAnswer), []) },
        failed: { error: otherwise(textOf, "") },
      }),
      ...owner,
    },
    preview: { previews: otherwise(tableReader(readPreview), {}), ...owner },
    "todo-list": { id: textOf, items: otherwise(listReader(readTodoItem), []), ...owner },
    "sub-task-start": {
      /** The sub-agent's id, which its parts carry as `agentId`. */
      id: needed(textOf),
      description: textOf,
      ...owner,
    },
    "sub-task-complete": { id: textOf, reason: textOf, ...owner },
    "deep-research-start": {
      id: otherwise(textOf, ""),
      researchId: needed(textOf),
      description: textOf,
      ...owner,
    },
    "deep-research-part": {
      id: otherwise(textOf, ""),
      researchId: needed(textOf),
      partKind: needed(oneOf("planning", "answer", "web-query", "web-sites")),
      status: otherwise(oneOf("running", "complete", "aborted", "error"), "complete"),
      text: textOf,
      websites: listReader(recordReader({ url: needed(textOf), title: textOf, description: textOf })),
      errorText: textOf,
      ...owner,
    },
    "deep-research-complete": {
      id: textOf,
      researchId: needed(textOf),
      reason: otherwise(oneOf("normal", "aborted", "error"), "normal"),
      ...owner,
    },
    error: { errorText: otherwise(textOf, ""), ...owner },
    complete: {
      reason: otherwise(oneOf("normal", "aborted", "error"), "normal"),
      abortMessage: textOf,
      errorText: textOf,
      ...owner,
    },
  },
  true,
);

/** One piece of a message. `kind` decides what else it holds. */
export type ChatPart = Read<typeof readPart>;
export type ChatPartKind = ChatPart["kind"];

/** The part of one kind. */
export type ChatPartOf<Kind extends ChatPartKind> = Extract<ChatPart, { kind: Kind }>;

/** What the assistant asks; nothing where that can't be read. */
export function questionsOf({ arguments: asked }: ChatPartOf<"request">): readonly AskUserQuestionItem[] {
  const { questions = [] } = readQuestions(typeof asked === "string" ? tryParseJson(asked) : asked) ?? {};
  return [questions].flat();
}
