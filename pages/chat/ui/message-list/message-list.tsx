import { type Ref, useImperativeHandle, useMemo, useRef, useState } from "react";
import { derive } from "#/base/cell";
import { IconButton } from "#/pages/kit/icon-button";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { ChatStore } from "../../data/chat-store";
import { type ConversationRow, createConversationRows } from "../../render/conversation-rows";
import { MessageRow } from "../../render/message-row";
import { LongList, type LongListHandle } from "./long-list";
import styles from "./message-list.module.css";
import { PendingQuestion } from "./pending-question";

interface MessageListProps {
  readonly chatStore: ChatStore;
  /** The user has answered what the assistant wanted to know, or refused to. */
  readonly onAnswered: () => void;
  readonly ref?: Ref<LongListHandle>;
}

/** From here on one is no longer at the end, in pixels. */
const farFromEnd = 100;

const drawRow = (row: ConversationRow) => <MessageRow row={row} />;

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
  const list = useRef<LongListHandle>(null);
  useImperativeHandle(ref, () => list.current!, []);
  const [isFar, setIsFar] = useState(false);
  return (
    <div className={styles.messages}>
      <LongList
        ref={list}
        label={t("chat.title")}
        rows={rows}
        drawRow={drawRow}
        onScroll={(distance) => setIsFar(distance > farFromEnd)}
        className={styles.list}
      >
        <PendingQuestion chatStore={chatStore} onAnswered={onAnswered} />
      </LongList>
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
