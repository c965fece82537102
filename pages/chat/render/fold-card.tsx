import clsx from "clsx";
import { type ReactNode, useId, useState } from "react";
import type { TodoStatus } from "#/contracts/chat-data/part";
import styles from "./fold-card.module.css";

interface FoldCardProps {
  readonly title: string;
  /** The class of an icon. */
  readonly icon: string;
  readonly status: TodoStatus;
  /** Can't be closed while the work goes on, and then stays open for whoever has watched it. */
  readonly isHeldOpen?: boolean;
  readonly className?: string | undefined;
  readonly children?: ReactNode;
}

/** Work that one can watch while it is done, and look up later. */
export function FoldCard({ title, icon, status, isHeldOpen = true, className, children }: FoldCardProps) {
  const isRunning = status === "in-progress";
  const [wasRunning] = useState(isRunning);
  const [isOpen = isRunning || (isHeldOpen && wasRunning), setOpen] = useState<boolean>();
  const hasContent = Boolean(children);
  const canFold = hasContent && !(isRunning && isHeldOpen);
  const isExpanded = hasContent && (isOpen || !canFold);
  const id = useId();
  return (
    <section className={clsx(styles.card, className)} data-status={status}>
      <button
        type="button"
        className={styles.head}
        title={title}
        aria-expanded={isExpanded}
        aria-controls={id}
        disabled={!canFold}
        onClick={() => setOpen(!isOpen)}
      >
        <i className={icon} aria-hidden />
        <span className={styles.title}>{title}</span>
        {status === "error" && <i className={clsx("i-hugeicons:alert-circle", styles.error)} aria-hidden />}
        {canFold && <i className={clsx("i-hugeicons:arrow-right-01", styles.arrow)} aria-hidden />}
      </button>
      {isExpanded && (
        <div id={id} className={styles.body} data-follows-end={isRunning || undefined}>
          <div className={styles.content}>{children}</div>
        </div>
      )}
    </section>
  );
}
