import { type ReactNode, use, useMemo, useRef, useState } from "react";
import { cell, derive } from "#/base/cell";
import { useValue } from "#/pages/kit/use-value";
import { type PictureOffers, PictureOffersContext } from "#/pages/preview/pictures/picture-offers";
import type { ChatStore } from "../data/chat-store";
import type { SenderPrefill } from "../data/conversations/conversation";
import { MessageContext, useMessageContext } from "../render/message-context";
import { createMessageContext } from "./message-context";
import type { ConversationWindowHandle } from "./message-list/conversation-window";
import { MessageList } from "./message-list/message-list";
import { PendingQuestion } from "./message-list/pending-question";
import { ChatSender } from "./sender/chat-sender";
import type { SenderMessage } from "./sender/sender-state";
import { useUntakenMessages } from "./sender/use-untaken-messages";
import styles from "./sub-session-panel.module.css";

interface SubSessionPanelProps {
  readonly chatStore: ChatStore;
  readonly conversationId: string;
  readonly placeholder: string;
  /** Stands where the messages will be. */
  readonly empty: ReactNode;
  /**
   * Gets the text and the addresses of attachments, joined by line breaks and trimmed.
   */
  readonly onSend: (text: string) => void;
}

/** A conversation about one thing, such as a workflow, beside the one that it belongs to. */
export function SubSessionPanel({ chatStore, conversationId, ...props }: SubSessionPanelProps) {
  const outer = useMessageContext();
  // Memoized, so that what reads the context isn't given a new one at each render, only when the
  // conversation or the outer context changes.
  const context = useMemo(
    () => createMessageContext(chatStore, outer, cell<string | undefined>(conversationId)),
    [chatStore, outer, conversationId],
  );
  const isEmpty = useValue(
    useMemo(() => {
      const conversation$ = chatStore.conversationStore.conversation$(conversationId);
      return derive(() => !conversation$.value?.messages.value.length);
    }, [chatStore, conversationId]),
  );
  const isAnswering = useValue(context.isRunning$);
  const list = useRef<ConversationWindowHandle>(null);
  const foot = useRef<HTMLDivElement>(null);
  // The state's setter is left out on purpose of use: the cell stays the same for the panel's
  // life, and only its value changes.
  const [prefill$] = useState(() => cell<SenderPrefill | undefined>(undefined));
  useUntakenMessages(chatStore, { conversationId, isBusy: isAnswering, prefill$ });
  const offers = use(PictureOffersContext);
  // Everything that is offered for pictures outside stays, except that quoting one fills this
  // panel's sender.
  const ownOffers = useMemo(
    (): PictureOffers => ({ ...offers, quote: (image) => prefill$.set({ attachments: [image] }) }),
    [offers, prefill$],
  );

  /** A sub-session takes nothing but text, so files go along as their addresses. */
  function send({ text, attachments }: SenderMessage): boolean {
    // An attachment without a url goes by its path. With no text and one picture the join gives a
    // line break and the address, and trim leaves the address alone.
    props.onSend([text, ...attachments.map(({ url, path }) => url ?? path)].join("\n").trim());
    // There is no list, and so no handle, while the conversation is empty.
    list.current?.jumpToEnd();
    return true;
  }

  return (
    <MessageContext value={context}>
      <div className={styles.panel}>
        {isEmpty ? (
          <div className={styles.empty}>{props.empty}</div>
        ) : (
          <PictureOffersContext value={ownOffers}>
            <MessageList
              key={conversationId}
              ref={list}
              chatStore={chatStore}
              conversationId={conversationId}
            >
              <PendingQuestion
                chatStore={chatStore}
                conversationId={conversationId}
                onAnswered={() => foot.current!.querySelector("textarea")?.focus()}
              />
            </MessageList>
          </PictureOffersContext>
        )}
        <div ref={foot} className={styles.foot}>
          <ChatSender
            conversationId={conversationId}
            placeholder={props.placeholder}
            isAnswering={isAnswering}
            prefill$={prefill$}
            onSend={send}
            onEmptied={() => chatStore.untakenMessages.discard(conversationId)}
            onNewConversation={() => chatStore.newConversation(true)}
            onViewUsage={outer.viewUsage}
            onStop={() => chatStore.chatContainerStore.abort(conversationId)}
          />
        </div>
      </div>
    </MessageContext>
  );
}
