/*
 * Draws one row of the conversation list from an id: the title, the favourite flag and what is
 * going on are read from the chat store here, so the list hands down little more than ids. While a
 * deletion or a change of favourite runs, a busy mark takes the place of the star and the menu
 * trigger is disabled. While an answer is being made, its mark stands where the trigger would be.
 */
import clsx from "clsx";
import { memo, useMemo } from "react";
import { derive } from "#/base/cell";
import { shownLine } from "#/base/foreign-text/shown-line";
import { ListRow } from "#/pages/kit/list-row";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { chatStoreOf } from "../../data/chat-store-of";
import { ConversationMenuTrigger } from "./conversation-menu";
import styles from "./conversation-item.module.css";

interface ConversationItemProps {
  readonly id: string;
  readonly isOpen: boolean;
  /** The Tab key leads here, and to no other row. */
  readonly isStop: boolean;
  /**
   * Has to stay the same function between renders of the list, or memo would let each row render
   * again.
   */
  readonly onOpen: (id: string) => void;
}

/** One conversation of the list. It follows that conversation alone. */
export const ConversationItem = memo(function ConversationItem({
  id,
  isOpen,
  isStop,
  onOpen,
}: ConversationItemProps) {
  const t = useTranslate();
  const { conversationStore, chatContainerStore } = chatStoreOf(useWebStore());
  const conversation = useValue(conversationStore.conversation$(id));
  const isBusy = useValue(
    useMemo(() => {
      // Both collections are read within derive, so the row follows one boolean; useMemo keeps
      // that cell until the store or the id changes.
      const { deletingConversations$, updatingFavoriteConversations$ } = conversationStore.$;
      return derive(
        () => deletingConversations$.value.has(id) || updatingFavoriteConversations$.value.has(id),
      );
    }, [conversationStore, id]),
  );
  const isAnswering = useValue(
    useMemo(() => derive(() => chatContainerStore.processingState$.has(id)), [chatContainerStore, id]),
  );
  // Stands below the hooks, whose number may not differ between renders. An id without a
  // conversation gives no list item.
  if (!conversation) return null;
  const { isFavorite = false } = conversation;
  const title = shownLine(conversation.title);
  return (
    <li
      className={styles.item}
      data-conversation-key={id}
      data-active={isOpen || undefined}
      data-favorite={isFavorite || undefined}
      data-loading={isBusy || undefined}
    >
      <ListRow
        current={isOpen}
        title={title}
        tabIndex={isStop ? 0 : -1}
        onClick={() => onOpen(id)}
        actions={
          <>
            {isBusy ? (
              <i className={styles.busy} />
            ) : (
              isFavorite && <i className={clsx("i-hugeicons:star", styles.star)} />
            )}
            {isAnswering ? (
              <i className={styles.answering} role="img" aria-label={t("chat.sider.answering")} />
            ) : (
              <ConversationMenuTrigger id={id} disabled={isBusy} />
            )}
          </>
        }
      >
        {title}
      </ListRow>
    </li>
  );
});
