/*
 * Lists the user's conversations in the side panel, all of them or the favourites, and opens the
 * one that is clicked. The ids come from the chat store; reload asks the store to refresh them and
 * keeps here only how that went. On their way to the screen the ids are cut to a limit by
 * shownConversations and given a Tab stop by useTabStop, and then each ConversationItem reads its
 * own details. The one ConversationMenu at the end serves all rows.
 */
import clsx from "clsx";
import { useCallback, useEffect, useState } from "react";
import { useLocation, useNavigate } from "react-router";
import { noop } from "#/base/noop";
import type { PagedListState } from "#/base/paged-list";
import type { LoadOptions } from "#/base/throttled-loader";
import { failureText } from "#/pages/client/failure-text";
import { conversationPath, isChatRoutePath } from "#/pages/client/routes";
import { EmptyState } from "#/pages/kit/empty-state";
import { IconButton } from "#/pages/kit/icon-button";
import { ListStatus } from "#/pages/kit/long-list/list-status";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { chatStoreOf } from "../../data/chat-store-of";
import { ConversationItem } from "./conversation-item";
import { ConversationMenu } from "./conversation-menu";
import { conversationsShownAtOnce, shownConversations } from "./shown-conversations";
import { useTabStop } from "./use-tab-stop";
import styles from "./side-nav-chat-panel.module.css";

interface SideNavChatPanelProps {
  /** Starts a sign-in that comes back to the current page. */
  readonly requireLogin: () => void;
}

/**
 * The refresh button finds out whether it is busy by comparing the state with this very object, so
 * a copy with the same kind would not count as loading.
 */
const loading: PagedListState = { kind: "loading" };
const loaded: PagedListState = { kind: "ready", hasMore: false };

const filters = { all: "chat.sider.all-tasks", favorite: "chat.sider.favorite-tasks" } as const;
type Filter = keyof typeof filters;

/** The user's conversations, newest first, or the favourites among them. */
export function SideNavChatPanel({ requireLogin }: SideNavChatPanelProps) {
  const t = useTranslate();
  const { isAuthenticated, conversationStore } = chatStoreOf(useWebStore());
  const { rootConversationIds$, favoriteRootConversationIds$, current$ } = conversationStore.$;
  const [filter, setFilter] = useState<Filter>("all");
  const [limit, setLimit] = useState(conversationsShownAtOnce);
  const [states, setStates] = useState<Partial<Record<Filter, PagedListState>>>({});
  // Without a sign-in nothing is requested, so the list counts as loaded and shows its empty
  // state. With one, a filter that has no state yet counts as loading, which keeps the empty state
  // away before the effect has run.
  const state = isAuthenticated ? (states[filter] ?? loading) : loaded;
  const currentId = useValue(current$);
  // Outside the chat routes no row is marked as open, even when the store has a current
  // conversation.
  const openId = isChatRoutePath(useLocation().pathname) ? currentId : undefined;
  const allIds = useValue(filter === "favorite" ? favoriteRootConversationIds$ : rootConversationIds$);
  // The open conversation can add one to the limit: of 300 ids with a limit of 120, an open one at
  // place 200 makes 121 rows.
  const { ids, hasMore } = shownConversations(allIds, limit, openId);
  const { stop, ...listKeys } = useTabStop(ids, openId);

  const reload = useCallback(
    async (options?: LoadOptions) => {
      // Writes under the filter this call began with and keeps the other entry, so an answer that
      // arrives after a switch doesn't change the state of the list now shown.
      const show = (next: PagedListState) => setStates((others) => ({ ...others, [filter]: next }));
      show(loading);
      // A failure comes back as a value and isn't thrown; undefined means that it went well.
      const error = await (filter === "favorite"
        ? conversationStore.refreshFavoriteConversations(options)
        : conversationStore.refreshConversations(options));
      show(error === undefined ? loaded : { kind: "failed", error });
      return error;
    },
    [filter, conversationStore],
  );
  useEffect(() => {
    // reload is a new function when the filter changes, so this also loads a list that has just
    // been chosen, and choose needn't.
    if (isAuthenticated) void reload();
  }, [isAuthenticated, reload]);

  async function refresh(): Promise<void> {
    // With no rows on the screen, ListStatus receives the failed state, and a toast would only say
    // it twice.
    const error = await reload({ force: true });
    // The conversations of before stay, and would look as if they were the newest.
    if (error !== undefined && ids.length > 0) toast.error(failureText(error, t));
  }

  const navigate = useNavigate();
  const open = useCallback((id: string) => void navigate(conversationPath(id)), [navigate]);

  function choose(next: Filter): void {
    setFilter(next);
    // The other list begins short again: two requests for more had raised the limit to 360, and
    // this puts it back to 120.
    setLimit(conversationsShownAtOnce);
  }

  return (
    <section className={styles.panel} aria-label={t("chat.sider.chat-tasks")}>
      <header className={styles.head}>
        <h2 className={styles.title}>{t("chat.sider.chat-tasks")}</h2>
        <IconButton
          className={styles.refresh}
          label={t("refresh")}
          icon="i-hugeicons:refresh"
          busy={state === loading}
          onClick={() => (isAuthenticated ? void refresh() : requireLogin())}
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
      <div className={styles.scroller}>
        {ids.length > 0 ? (
          <ul className={styles.list} {...listKeys}>
            {ids.map((id) => (
              <ConversationItem key={id} id={id} isOpen={id === openId} isStop={id === stop} onOpen={open} />
            ))}
          </ul>
        ) : (
          <ListStatus source={{ state, reload, loadMore: noop }} isEmpty>
            <EmptyState
              icon="i-hugeicons:bubble-chat"
              title={t(filter === "favorite" ? "chat.sider.no-favorites" : "chat.sider.no-tasks")}
            />
          </ListStatus>
        )}
        {hasMore && (
          <button
            type="button"
            className={clsx(styles.filter, styles.more)}
            onClick={() => setLimit(limit + conversationsShownAtOnce)}
          >
            {t("showMore")}
          </button>
        )}
      </div>
      <ConversationMenu />
    </section>
  );
}
