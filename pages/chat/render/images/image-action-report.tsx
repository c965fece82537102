/*
 * Renders a note on how an image action stands and, when the call has output, a fold card with
 * that output as a tree. The error text is taken from the bubble first and from the output of a
 * failed task second, and knownFailureMessage turns it into words for the reader. The outcome of
 * that lookup also sets the tone: a failure that ends in the general message is a warning, one
 * with a message of its own is a danger, and any other status is plain information.
 */
import { isRecord } from "#/base/is-record";
import { fieldsOf, textOf } from "#/base/read-fields";
import { Note } from "#/pages/kit/note";
import { useTranslate } from "#/pages/kit/use-translate";
import type { ImageActionCall } from "../../data/conversations/messages/image-call";
import { imageTaskErrorText, type ImageTaskStatus } from "../../data/conversations/messages/image-task";
import type { ToolCallBubble } from "../bubble";
import { FoldCard } from "../fold-card";
import { ToolData } from "../tool-calls/tool-data";
import { knownFailureMessage } from "./failure-message";
import { RetryImagesButton } from "./retry-images-button";
import styles from "./image-action-report.module.css";

interface ImageActionReportProps {
  readonly bubble: ToolCallBubble;
  readonly image: ImageActionCall;
  readonly status: ImageTaskStatus;
  /** By which scripts from outside find it. */
  readonly testId: string;
}

/** Says how an image action has ended that has brought no image. */
export function ImageActionReport({ bubble, image, status, testId }: ImageActionReportProps) {
  const t = useTranslate();
  const { call, userMessageId } = bubble;
  const { actionId, output } = image;
  const hasFailed = status === "failed";
  const unclear = t("chat.connectorAsyncAction.finalFailureMessage");
  const errorText = bubble.errorText || (hasFailed && imageTaskErrorText(output));
  // An empty text or false becomes undefined before the lookup. The general message fills in only
  // for a failed task, so other states may stay without any message.
  const failure = knownFailureMessage(errorText || undefined, t) ?? (hasFailed ? unclear : undefined);
  // This compares translated texts, so it also holds if the lookup itself returns the general
  // message. The status then reads "notGenerated" instead of "failed".
  const isRecoverable = hasFailed && failure === unclear;
  const state = hasFailed ? textOf(fieldsOf(call.metadata).state) : undefined;
  return (
    <div
      className={styles.report}
      data-testid={testId}
      data-task-status={status}
      data-recovery-tone={isRecoverable ? "warning" : undefined}
    >
      <Note
        tone={isRecoverable ? "warning" : hasFailed ? "danger" : "info"}
        title={t.find("chat.connectorAsyncAction.actions", actionId) ?? actionId}
        action={hasFailed && <RetryImagesButton userMessageId={userMessageId} />}
      >
        {[failure, state].filter(Boolean).join(" · ")}
        <span className={styles.status}>
          {t(`chat.connectorAsyncAction.status.${isRecoverable ? "notGenerated" : status}`)}
        </span>
      </Note>
      {output !== undefined && (
        <FoldCard
          title={`${t("chat.connectorAsyncAction.viewResponseData")} · ${t("chat.connectorAsyncAction.responseDataMeta", { count: countEntries(output) })}`}
          icon="i-hugeicons:source-code"
          status="completed"
        >
          <ToolData data={output} stringTruncateLength={96} shouldExpandNode={(level) => level < 2} />
        </FoldCard>
      )}
    </div>
  );
}

/**
 * Counts the top level alone: [1, 2] gives 2, { a: { b: 1, c: 2 } } gives 1, and a value that is
 * neither an array nor a record gives 0.
 */
function countEntries(value: unknown): number {
  return Array.isArray(value) || isRecord(value) ? Object.keys(value).length : 0;
}
