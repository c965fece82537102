import clsx from "clsx";
import { useCallback, useEffect, useState } from "react";
import { useLocation, useNavigate } from "react-router";
import { conversationPath, isChatRoutePath } from "#/pages/client/routes";
import { IconButton } from "#/pages/kit/icon-button";
import { OverlayScrollbar } from "#/pages/kit/theme/overlay-scrollbar";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { chatStoreOf } from "../../data/chat-store-of";
import { ConversationItem } from "./conversation-item";
import { ConversationMenu } from "./conversation-menu";
import { conversationPageSize, shownConversations } from "./shown-conversations";
import styles from "./side-nav-chat-panel.module.css";

interface SideNavChatPanelProps {
  /** Starts a sign-in that comes back to the current page. */
  readonly requireLogin: () => void;
}

const filters = { all: "chat.sider.all-tasks", favorite: "chat.sider.favorite-tasks" } as const;
type Filter = keyof typeof filters;

/** The user's conversations, newest first, or the favourites among them. */
export function SideNavChatPanel({ requireLogin }: SideNavChatPanelProps) {
  const t = useTranslate();
  const { isAuthenticated, conversationStore } = chatStoreOf(useWebStore());
  const { rootConversationIds$, favoriteRootConversationIds$, current$ } = conversationStore.$;
  const [filter, setFilter] = useState<Filter>("all");
  const [limit, setLimit] = useState(conversationPageSize);
  const [isRefreshing, setIsRefreshing] = useState(false);
  const currentId = useValue(current$);
  const openId = isChatRoutePath(useLocation().pathname) ? currentId : undefined;
  const allIds = useValue(filter === "favorite" ? favoriteRootConversationIds$ : rootConversationIds$);
  const { ids, hasMore } = shownConversations(allIds, limit, openId);

  useEffect(() => {
    if (filter === "favorite" && isAuthenticated) void conversationStore.refreshFavoriteConversations();
  }, [filter, isAuthenticated, conversationStore]);

  const navigate = useNavigate();
  const open = useCallback((id: string) => void navigate(conversationPath(id)), [navigate]);

  async function refresh(): Promise<void> {
    if (!isAuthenticated) return requireLogin();
    setIsRefreshing(true);
    try {
      if (filter === "favorite") await conversationStore.refreshFavoriteConversations();
      else await conversationStore.refreshConversations();
    } catch (error) {
      console.error("[ChatSider] Failed to refresh conversations:", error);
    }
    setIsRefreshing(false);
  }

  function choose(next: Filter): void {
    setFilter(next);
    setLimit(conversationPageSize);
  }

  return (
    <section className={styles.panel} aria-label={t("chat.sider.chat-tasks")}>
      <header className={styles.head}>
        <h2 className={styles.title}>{t("chat.sider.chat-tasks")}</h2>
        <IconButton
          className={styles.refresh}
          label={t("refresh")}
          icon="i-hugeicons:refresh"
          busy={isRefreshing}
          onClick={() => void refresh()}
        />
        <div role="group" aria-label={t("chat.sider.chat-tasks")} className={styles.filters}>
          {Object.entries(filters).map(([key, label]) => (
            <button
              key={key}
              type="button"
              className={styles.filter}
              aria-pressed={key === filter}
              data-chat-sider-filter={key}
              data-active={key === filter ? key : undefined}
              onClick={() => choose(key as Filter)}
            >
              {t(label)}
            </button>
          ))}
        </div>
      </header>
      <OverlayScrollbar className={styles.scroller}>
        <ul className={styles.list}>
          {ids.map((id) => (
            <ConversationItem key={id} id={id} isOpen={id === openId} onOpen={open} />
          ))}
        </ul>
        {hasMore && (
          <button
            type="button"
            className={clsx(styles.filter, styles.more)}
            onClick={() => setLimit(limit + conversationPageSize)}
          >
            {t("showMore")}
          </button>
        )}
      </OverlayScrollbar>
      <ConversationMenu />
    </section>
  );
}
