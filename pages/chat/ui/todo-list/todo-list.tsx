import { useEffect, useId, useRef, useState } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import type { TodoItem, TodoStatus } from "#/pages/client/records/part";
import { InSteps } from "#/pages/kit/in-steps";
import { useTranslate } from "#/pages/kit/use-translate";
import { todoProgress } from "./todo-progress";
import styles from "./todo-list.module.css";

interface TodoListProps {
  /** At least one. */
  readonly items: readonly TodoItem[];
  /**
   * Can be reached only when all items are completed, as the button isn't drawn before.
   */
  readonly onClear: () => void;
}

const icons: Record<TodoStatus, string> = {
  "not-started": "i-codicon:circle-large",
  "in-progress": "i-codicon:record",
  completed: "i-codicon:pass",
  error: "i-codicon:error",
};

/**
 * Read out in place of the icons, which say nothing to a screen reader. The literal types let the
 * keys be told from arbitrary strings.
 */
const statusTexts = {
  "not-started": "chat.todo-status.pending",
  "in-progress": "chat.todo-status.in-progress",
  completed: "chat.todo-status.completed",
  error: "chat.todo-status.failed",
} as const;

/** What the assistant has set itself to do. Folded, it tells where it is. */
export function TodoList({ items, onClear }: TodoListProps) {
  const t = useTranslate();
  const [isOpen, setIsOpen] = useState(false);
  // Ties the button to the list that it unfolds, and stays unique with several lists on a page.
  const id = useId();
  // Needs an item: an empty list would count as completed, with 0/0 as its place.
  const { status, title, place, isCompleted } = todoProgress(items);
  const list = useRef<HTMLUListElement>(null);
  // Follows the work as items change, and finds it when the list unfolds. While folded there is no
  // list element, so nothing happens.
  useEffect(() => {
    const current = list.current?.querySelector('[data-todo-status="in-progress"]');
    // With "nearest", an item that is already in view doesn't move.
    current?.scrollIntoView({ block: "nearest", behavior: "smooth" });
  }, [items, isOpen]);

  return (
    <section className={styles.list} data-expanded={isOpen}>
      {/* A click leaves the focus where one writes. */}
      <header className={styles.head} onMouseDown={(event) => event.preventDefault()}>
        <button
          type="button"
          className={styles.current}
          data-todo-header-status={status}
          aria-expanded={isOpen}
          aria-controls={id}
          onClick={() => setIsOpen(!isOpen)}
        >
          <i className={icons[status]} aria-hidden />
          <span className={styles.title}>
            {isCompleted
              ? t("chat.todo-list.all-completed")
              : shownLine(title || t("chat.todo-list.current-untitled"))}
          </span>
          <span className={styles.place}>{place}</span>
        </button>
        {isCompleted && (
          <button type="button" className={styles.clear} data-todo-clear-action="true" onClick={onClear}>
            <i className="i-codicon:clear-all" aria-hidden />
            {t("chat.todo-list.clear")}
          </button>
        )}
      </header>
      {isOpen && (
        <ul ref={list} id={id} className={styles.items}>
          <InSteps
            items={items}
            draw={(item) => (
              <li key={item.id} data-todo-status={item.status}>
                <i className={icons[item.status]} role="img" aria-label={t(statusTexts[item.status])} />
                <span>{shownLine(item.title || item.activeTitle || t("chat.todo-list.untitled"))}</span>
              </li>
            )}
          />
        </ul>
      )}
    </section>
  );
}
