/*
 * Frames the conversation with a bar that shows the state of the connection and a button that
 * leads to the workflow. The conversation comes in as `children`; until it is there, the column
 * shows either the failure with a way to retry or a skeleton.
 */
import type { ReactNode } from "react";
import { chatStoreOf } from "#/pages/chat/data/chat-store-of";
import { LoadFailure } from "#/pages/kit/load-failure";
import { Skeleton } from "#/pages/kit/skeleton";
import { WithTooltip } from "#/pages/kit/tooltip";
import { ChatTopBar } from "#/pages/kit/top-bar";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { ColumnSwitch } from "./column-switch";
import styles from "./assistant-column.module.css";

interface AssistantColumnProps {
  /** Why there is nobody to talk with. */
  readonly error: unknown;
  readonly onRetry: () => void;
  readonly onShowWorkflow: () => void;
  /** What was said. Absent until there is somebody to talk with. */
  readonly children?: ReactNode;
}

/** Where one talks with the assistant about the workflow. */
export function AssistantColumn({ error, onRetry, onShowWorkflow, children }: AssistantColumnProps) {
  const t = useTranslate();
  const isOnline = useValue(chatStoreOf(useWebStore()).chatContainerStore.backend.connected$);
  // Being online isn't enough: without a conversation there is nobody to talk with yet.
  const isConnected = isOnline && children !== undefined;
  // An error comes first, even when the backend is online. Without one, a lost connection reads as
  // "connecting" again.
  const status = error ? "connectionFailed" : isConnected ? "connected" : "connecting";
  const label = t(`flowComposerChat.${status}`);
  // `children` win over the failure and the skeleton, so what was said stays readable when the
  // connection drops. Only the icon and its label change then.
  return (
    <>
      <ChatTopBar workspaceOpen>
        <h1 className={styles.title}>{t("flowComposerChat.title")}</h1>
        <WithTooltip label={label} side="bottom">
          <i
            role="img"
            aria-label={label}
            className={isConnected ? "i-hugeicons:link-04" : "i-hugeicons:unlink-04"}
          />
        </WithTooltip>
        <ColumnSwitch icon="i-carbon:3d-curve-auto-colon" onClick={onShowWorkflow}>
          {t("flowComposerChat.viewWorkflow")}
        </ColumnSwitch>
      </ChatTopBar>
      {children ?? (error ? <LoadFailure error={error} onRetry={onRetry} /> : <Skeleton lines={3} />)}
    </>
  );
}
