import type { ChatPart, TodoItem } from "#/pages/client/records/part";

/** The items of a "todo-list" part; nothing for a part of another kind. */
export function getTodoItems(part: ChatPart): readonly TodoItem[] | undefined {
  if (part.kind !== "todo-list") return undefined;
  return Array.isArray(part.items) ? part.items : [];
}

/** The newest todo list of a reply. */
export function getLatestTodoItems(parts: readonly ChatPart[]): readonly TodoItem[] | undefined {
  const list = parts.findLast((part) => part.kind === "todo-list");
  return list && getTodoItems(list);
}
