import { type Ref, useImperativeHandle, useMemo, useRef, useState } from "react";
import { derive } from "#/base/cell";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { ChatStore } from "../../data/chat-store";
import { createConversationRows } from "../../render/conversation-rows";
import { ConversationWindow, type ConversationWindowHandle } from "./conversation-window";
import styles from "./message-list.module.css";
import { PendingQuestion } from "./pending-question";

interface MessageListProps {
  readonly chatStore: ChatStore;
  /** The user has answered what the assistant wanted to know, or refused to. */
  readonly onAnswered: () => void;
  readonly ref?: Ref<ConversationWindowHandle>;
}

/** From here on one is no longer at the end, in pixels. */
const farFromEnd = 100;

/** The messages of the open conversation, and the way back to the newest one. */
export function MessageList({ chatStore, onAnswered, ref }: MessageListProps) {
  const t = useTranslate();
  const rows$ = useMemo(() => {
    const { current$, todoList$ } = chatStore.conversationStore.$;
    const { processingState$ } = chatStore.chatContainerStore;
    const answering$ = derive(() => processingState$.get(current$.value ?? ""));
    const messages$ = derive(() => chatStore.$.conversationMessages$.value?.value ?? []);
    return createConversationRows({ messages$, answering$, todoList$ });
  }, [chatStore]);
  const rows = useValue(rows$);
  const list = useRef<ConversationWindowHandle>(null);
  useImperativeHandle(ref, () => list.current!, []);
  const [isFar, setIsFar] = useState(false);
  return (
    <div className={styles.messages}>
      <ConversationWindow
        ref={list}
        label={t("chat.title")}
        rows={rows}
        onScroll={(distance) => setIsFar(distance > farFromEnd)}
      >
        <PendingQuestion chatStore={chatStore} onAnswered={onAnswered} />
      </ConversationWindow>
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
