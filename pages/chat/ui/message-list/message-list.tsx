/*
 * Turns the stored messages of one conversation into rows, shows them in a scrolling window and
 * offers a button back to the end. The store feeds the rows through derived cells, so new messages
 * arrive without a new list. The window reports its distance from the end, which decides whether
 * the button shows, and the button moves the window through its handle.
 */
import { type ReactNode, type Ref, useImperativeHandle, useMemo, useRef, useState } from "react";
import { derive } from "#/base/cell";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { ChatStore } from "../../data/chat-store";
import { createConversationRows } from "../../render/conversation-rows";
import { AnswerEnd } from "./answer-end";
import { ConversationWindow, type ConversationWindowHandle } from "./conversation-window";
import styles from "./message-list.module.css";

interface MessageListProps {
  readonly chatStore: ChatStore;
  readonly conversationId: string;
  /** Stands behind the messages. */
  readonly children?: ReactNode;
  readonly ref?: Ref<ConversationWindowHandle>;
}

/** From here on one is no longer at the end, in pixels. */
const farFromEnd = 100;

/** The messages of a conversation, and the way back to the newest one. Give each conversation a list of its own. */
export function MessageList({ chatStore, conversationId, children, ref }: MessageListProps) {
  const t = useTranslate();
  // The derived cells read the store themselves, so only another store or id builds the rows anew.
  // A conversation the store doesn't hold yet gives an empty list.
  const rows$ = useMemo(() => {
    const { conversationStore, chatContainerStore } = chatStore;
    const conversation$ = conversationStore.conversation$(conversationId);
    return createConversationRows({
      messages$: derive(() => conversation$.value?.messages.value ?? []),
      answering$: derive(() => chatContainerStore.processingState$.get(conversationId)),
      todoList$: derive(() => conversationStore.getTodoList(conversationId)),
    });
  }, [chatStore, conversationId]);
  const rows = useValue(rows$);
  const list = useRef<ConversationWindowHandle>(null);
  // Hands the caller the window's own handle; a child's handle is set before its parent's, so it
  // is there by now.
  useImperativeHandle(ref, () => list.current!);
  // At a distance of 100 this is still false, at 101 it is true.
  const [isFar, setIsFar] = useState(false);
  return (
    <div className={styles.messages}>
      <ConversationWindow
        ref={list}
        label={t("chat.title")}
        rows={rows}
        onScroll={(distance) => setIsFar(distance > farFromEnd)}
      >
        {children}
      </ConversationWindow>
      <AnswerEnd />
      <IconButton
        className={styles.toEnd}
        data-shown={isFar}
        label={t("chat.to-newest-message")}
        icon="i-hugeicons:arrow-down-02"
        tooltip={false}
        inert={!isFar}
        onMouseDown={(event) => event.preventDefault()} // one goes on writing
        onClick={() => list.current!.glideToEnd()}
      />
    </div>
  );
}
