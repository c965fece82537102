import { type KeyboardEvent, useMemo, useRef } from "react";
import { derive } from "#/base/cell";
import { Skeleton } from "#/pages/kit/skeleton";
import { useValue } from "#/pages/kit/use-value";
import type { ChatStore } from "../data/chat-store";
import styles from "./chat-panel.module.css";
import { ConversationSender } from "./conversation-sender";
import type { LongListHandle } from "./message-list/long-list";
import { MessageList } from "./message-list/message-list";
import { TodoList } from "./todo-list/todo-list";
import { ChatWelcome } from "./welcome/chat-welcome";

interface ChatPanelProps {
  readonly chatStore: ChatStore;
}

/** The open conversation and where one writes in it. One that is still empty shows a few ways to begin. */
export function ChatPanel({ chatStore }: ChatPanelProps) {
  const { conversationStore } = chatStore;
  const conversationId = useValue(conversationStore.$.current$);
  const isLoading = useValue(conversationStore.$.conversationLoading$);
  const agent = useValue(conversationStore.$.agent$);
  const todoList = useValue(conversationStore.$.todoList$);
  const messages = useValue(chatStore.$.conversationMessages$);
  const isEmpty = useValue(useMemo(() => derive(() => !messages?.length), [messages]));

  const column = useRef<HTMLDivElement>(null);
  const list = useRef<LongListHandle>(null);
  const sender = (
    <ConversationSender
      chatStore={chatStore}
      isEmpty={isEmpty && !isLoading}
      dropArea={column}
      onSent={() => list.current?.jumpToEnd()}
    />
  );

  /** One goes on writing while one reads back. */
  function scrollFromSender(event: KeyboardEvent): void {
    const pages = { PageUp: -0.9, PageDown: 0.9 }[event.key];
    if (pages === undefined || !list.current) return;
    event.preventDefault();
    list.current.scrollByPages(pages);
  }

  if (isEmpty && !isLoading && !agent) {
    return (
      <div ref={column} className={styles.welcome}>
        <ChatWelcome onChoose={(prefill) => conversationStore.prefillSender(prefill)}>{sender}</ChatWelcome>
      </div>
    );
  }
  return (
    <div ref={column} className={styles.conversation}>
      {messages && !isEmpty ? (
        <MessageList key={conversationId} ref={list} chatStore={chatStore} messages$={messages} />
      ) : (
        <div className={styles.loading}>{isLoading && <Skeleton lines={5} />}</div>
      )}
      <div className={styles.foot} onKeyDown={scrollFromSender}>
        {todoList.length > 0 && (
          <TodoList items={todoList} onClear={() => conversationStore.setTodoList([])} />
        )}
        {sender}
      </div>
    </div>
  );
}
