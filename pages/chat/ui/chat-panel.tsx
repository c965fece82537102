/*
 * Shows the open conversation with the sender at its foot, or a welcome page that has the sender
 * within it. What appears is a single value derived from the store's cells, and the panel branches
 * on that value alone instead of on the separate flags. Refs link the parts: sending scrolls the
 * list to its end, and answering a question gives the keyboard back to the writing field.
 */
import { useMemo, useRef } from "react";
import { derive, type Readable } from "#/base/cell";
import { shownLine } from "#/base/foreign-text/shown-line";
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { Skeleton } from "#/pages/kit/skeleton";
import { OverlayScrollbar } from "#/pages/kit/theme/overlay-scrollbar";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { PageTextKey } from "#/texts/page-texts";
import type { ChatStore } from "../data/chat-store";
import type { Conversation } from "../data/conversations/conversation";
import type { ChatAgent } from "../data/transport/chat-agent";
import { ConversationSender } from "./conversation-sender";
import type { ConversationWindowHandle } from "./message-list/conversation-window";
import { MessageList } from "./message-list/message-list";
import { PendingQuestion } from "./message-list/pending-question";
import { TodoList } from "./todo-list/todo-list";
import { useReadWhileWriting } from "./use-read-while-writing";
import { ChatWelcome } from "./welcome/chat-welcome";
import heardOnly from "#/pages/kit/heard-only.module.css";
import styles from "./chat-panel.module.css";

interface ChatPanelProps {
  readonly chatStore: ChatStore;
  /** Shows a conversation's workflow. Absent where nobody can. */
  readonly onOpenWorkflow?: ((conversationId: string) => void) | undefined;
}

/** The open conversation and where one writes in it. A new one offers a few ways to begin. */
export function ChatPanel({ chatStore, onOpenWorkflow }: ChatPanelProps) {
  const { conversationStore } = chatStore;
  const conversationId = useValue(conversationStore.$.current$);
  const todoList = useValue(conversationStore.$.todoList$);
  // The derived cell is made once for each store. Without the memo, every render would create
  // another cell and subscribe to it anew.
  const content = useValue(useMemo(() => contentOf(chatStore), [chatStore]));
  const column = useRef<HTMLDivElement>(null);
  // Null while no message list is mounted, as for the first message of a new conversation, hence
  // the optional call in onSent.
  const list = useRef<ConversationWindowHandle>(null);
  // Made once and placed in either layout below. It counts as empty only for "welcome" and
  // "agent", so not while a conversation loads or could not be had.
  const sender = (
    <ConversationSender
      chatStore={chatStore}
      isEmpty={content === "welcome" || content === "agent"}
      dropArea={column}
      onSent={() => list.current?.jumpToEnd()}
      onOpenWorkflow={onOpenWorkflow}
    />
  );

  const foot = useRef<HTMLDivElement>(null);
  // Has to come before the early return for the welcome page, since React requires the same hooks
  // in each render. The events go on the whole conversation element, not just on the foot.
  const { field, ...events } = useReadWhileWriting(list, foot);

  if (content === "welcome") {
    return (
      <div ref={column} className={styles.welcome}>
        <OverlayScrollbar className={styles.scroller}>
          <ChatWelcome onChoose={(prefill) => conversationStore.prefillSender(prefill)}>{sender}</ChatWelcome>
        </OverlayScrollbar>
      </div>
    );
  }
  // The list is keyed by conversation, so changing to another one mounts a fresh list and carries
  // over no state from the last. The id and the content come from different cells; should there be
  // messages but no id, the middle stays empty.
  return (
    <div ref={column} className={styles.conversation} {...events}>
      {conversationId && <Title conversation$={conversationStore.conversation$(conversationId)} />}
      {content === "messages" && conversationId ? (
        <MessageList key={conversationId} ref={list} chatStore={chatStore} conversationId={conversationId}>
          <PendingQuestion
            chatStore={chatStore}
            conversationId={conversationId}
            onAnswered={() => field()?.focus()}
          />
        </MessageList>
      ) : (
        <div className={styles.noMessages}>
          {content === "loading" && <Skeleton lines={5} />}
          {content === "missing" && (
            <NoMessages
              title="chat.conversation-missing"
              action="chat.sider.new-conversation"
              onAct={() => chatStore.newConversation()}
            />
          )}
          {content === "agent" && <Greeting agent$={conversationStore.$.agent$} />}
          {content === "unavailable" && (
            <NoMessages
              title="chat.conversation-unavailable"
              action="packageStore.retry"
              onAct={() => void chatStore.openConversation(conversationId!)}
            />
          )}
        </div>
      )}
      <div ref={foot} className={styles.foot}>
        <div className={styles.column}>
          {todoList.length > 0 && (
            <TodoList items={todoList} onClear={() => conversationStore.setTodoList([])} />
          )}
          {sender}
          <ServiceLine notice$={chatStore.$.serviceNotice$} />
        </div>
      </div>
    </div>
  );
}

/**
 * The keys are the values that the store's notice can take. A notice without a text here fails the
 * type check where it is looked up.
 */
const serviceTexts = {
  lost: "chat.reconnecting",
  restored: "chat.reconnected",
  failing: "chat.held-up-failing",
  unanswered: "chat.held-up-unanswered",
} as const;

/** Stands in the margin below the sender, so that nothing moves when it comes. */
function ServiceLine({ notice$ }: { readonly notice$: ChatStore["$"]["serviceNotice$"] }) {
  const t = useTranslate();
  const notice = useValue(notice$);
  // The paragraph stays in place without a notice, because screen readers announce changes within
  // a status region more reliably than a region that appears together with its text.
  return (
    <p role="status" className={styles.service}>
      {notice && t(serviceTexts[notice])}
    </p>
  );
}

/** Seen in the list of conversations. */
function Title({ conversation$ }: { readonly conversation$: Readable<Conversation | undefined> }) {
  const title = useValue(conversation$)?.title;
  // Renders nothing until the conversation is known and has a title.
  return title && <h1 className={heardOnly.text}>{shownLine(title)}</h1>;
}

/** With whom a conversation is about to begin. */
function Greeting({ agent$ }: { readonly agent$: Readable<ChatAgent | undefined> }) {
  const agent = useValue(agent$);
  return agent && <EmptyState title={shownLine(agent.name)}>{shownLine(agent.description ?? "")}</EmptyState>;
}

/**
 * "missing" offers a new conversation, while "unavailable" tries to open the same one again.
 */
type PanelContent = "messages" | "loading" | "missing" | "unavailable" | "welcome" | "agent";

function contentOf({ $, conversationStore }: ChatStore): Readable<PanelContent> {
  const { conversationLoading$, conversationMissing$, conversationUnavailable$, agent$ } =
    conversationStore.$;
  return derive(() => {
    // The order of these checks decides. Messages come first, so a conversation that already has
    // some keeps showing them even while the loading flag is set. An absent and an empty list both
    // fall through to the flags, and only when none of those is set does the choice between agent
    // and welcome matter.
    if ($.conversationMessages$.value?.length) return "messages";
    if (conversationLoading$.value) return "loading";
    if (conversationMissing$.value) return "missing";
    if (conversationUnavailable$.value) return "unavailable";
    // The sender shows with whom the conversation is about to begin.
    return agent$.value ? "agent" : "welcome";
  });
}

interface NoMessagesProps {
  readonly title: PageTextKey;
  readonly action: PageTextKey;
  readonly onAct: () => void;
}

/** Why there are no messages, and how to go on. */
function NoMessages({ title, action, onAct }: NoMessagesProps) {
  const t = useTranslate();
  return (
    <EmptyState
      icon="i-hugeicons:alert-circle"
      title={t(title)}
      action={<Button onClick={onAct}>{t(action)}</Button>}
    />
  );
}
