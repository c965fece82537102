import { useState } from "react";
import { shownLine } from "#/base/foreign-text/shown-line";
import { lazyView } from "#/pages/kit/lazy-module";
import { useTranslate } from "#/pages/kit/use-translate";
import type { ToolCallBubble } from "../bubble";
import { useIsSettled } from "../use-is-settled";
import { describeToolCall } from "./tool-call-title";
import styles from "./tool-call-row.module.css";

const ToolCallDialog = lazyView(async () => (await import("./tool-call-dialog")).ToolCallDialog);

/** A tool at work, in one line. A click shows what went in and out, once it has ended. */
export function ToolCallRow({ bubble }: { readonly bubble: ToolCallBubble }) {
  const t = useTranslate();
  const { status, call } = bubble;
  const isSettled = useIsSettled();
  const [isOpen, setOpen] = useState(false);
  // One that has failed is there at once: later it would push away what is being read.
  if (status === "running" && !isSettled) return null;
  const { title, activity: described } = describeToolCall(bubble, t);
  const activity = shownLine(described);
  const hasEnded = status === "complete" || status === "error";
  return (
    <div className={styles.row} data-status={status}>
      <button
        type="button"
        className={styles.call}
        title={activity}
        disabled={!hasEnded}
        onClick={() => setOpen(true)}
      >
        <i className={icons[status]} aria-hidden />
        <span className={styles.activity}>{activity}</span>
        {call.progress !== undefined && (
          <span className={styles.progress}>{Math.max(1, Math.round(call.progress))}%</span>
        )}
      </button>
      {isOpen && <ToolCallDialog bubble={bubble} title={title} onClose={() => setOpen(false)} />}
    </div>
  );
}

const icons = {
  running: "i-hugeicons:loading-03 is-spinning",
  complete: "i-hugeicons:tick-02",
  error: "i-hugeicons:alert-circle",
  aborted: "i-hugeicons:cancel-circle",
} as const;
