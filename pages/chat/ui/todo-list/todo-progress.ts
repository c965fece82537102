import type { TodoItem, TodoStatus } from "#/pages/client/records/part";

export interface TodoProgress {
  readonly status: TodoStatus;
  /** What is being done, or else comes next; nothing once all is done. */
  readonly title: string | undefined;
  /** The place of that among all, such as 2/5. */
  readonly place: string;
  readonly isCompleted: boolean;
}

/** How far the assistant is with a list of at least one thing to do. */
export function todoProgress(items: readonly TodoItem[]): TodoProgress {
  const count = items.length;
  if (items.every(({ status }) => status === "completed")) {
    return { status: "completed", title: undefined, place: `${count}/${count}`, isCompleted: true };
  }
  const withStatus = (wanted: TodoStatus) => items.find(({ status }) => status === wanted);
  const current = withStatus("in-progress") ?? withStatus("not-started") ?? items[0]!;
  const { status, title, activeTitle } = current;
  return {
    status,
    title: status === "in-progress" ? activeTitle || title : title || activeTitle,
    place: `${items.indexOf(current) + 1}/${count}`,
    isCompleted: false,
  };
}
