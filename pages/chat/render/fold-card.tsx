import clsx from "clsx";
import { type ReactNode, useId, useState } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import type { TodoStatus } from "#/pages/client/records/part";
import { HeavyPiece } from "./heavy-piece";
import styles from "./fold-card.module.css";

interface FoldCardProps {
  readonly title: string;
  /** The class of an icon. By default it tells the status. */
  readonly icon?: string;
  readonly status: TodoStatus;
  /** Can't be closed while the work goes on. */
  readonly isHeldOpen?: boolean;
  readonly className?: string | undefined;
  readonly children?: ReactNode;
}

const statusIcons: Record<TodoStatus, string> = {
  "not-started": "i-hugeicons:circle",
  "in-progress": "i-hugeicons:loading-03 is-spinning",
  completed: "i-hugeicons:checkmark-circle-02",
  error: "i-hugeicons:alert-circle",
};

/** Work that one can watch while it is done, and look up later. It stays open for whoever has watched it. */
export function FoldCard({
  title: named,
  icon,
  status,
  isHeldOpen = true,
  className,
  children,
}: FoldCardProps) {
  const title = shownLine(named);
  const isRunning = status === "in-progress";
  const [isOpen, setOpen] = useState(isRunning);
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
        <i className={icon ?? clsx(statusIcons[status], styles.status)} aria-hidden />
        <span className={styles.title}>{title}</span>
        {icon && status === "error" && <i className={clsx(statusIcons.error, styles.status)} aria-hidden />}
        {canFold && <i className={clsx("i-hugeicons:arrow-right-01", styles.arrow)} aria-hidden />}
      </button>
      {isExpanded && (
        <Body id={id} isRunning={isRunning}>
          {children}
        </Body>
      )}
    </section>
  );
}

interface BodyProps {
  readonly id: string;
  readonly isRunning: boolean;
  readonly children: ReactNode;
}

/** Opened while the work goes on, it follows what comes, and stays where it is when the work ends. */
function Body({ id, isRunning, children }: BodyProps) {
  const [followsEnd] = useState(isRunning);
  return (
    <div id={id} className={styles.body} data-follows-end={followsEnd || undefined}>
      <div className={styles.content}>
        <HeavyPiece weight={2} lines={15}>
          {children}
        </HeavyPiece>
      </div>
    </div>
  );
}
