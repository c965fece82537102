/*
 * Lists the conversations held with one agent, and a click on a row opens that conversation. A
 * derived cell filters and sorts the store's whole map, and the component redraws from it.
 */
import { useMemo } from "react";
import { useNavigate } from "react-router";
import { derive } from "#/base/cell";
import { shownLine } from "#/base/foreign-text/shown-line";
import { formatTimeFromNow } from "#/base/time-from-now";
import { conversationPath } from "#/pages/client/routes";
import { ListRow } from "#/pages/kit/list-row";
import { useNow } from "#/pages/kit/use-now";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { ConversationStore } from "../../data/conversations/conversation-store";
import styles from "./agent-detail.module.css";

interface AgentHistoryProps {
  readonly conversations: ConversationStore["$"]["conversations"];
  readonly agentId: string;
}

/** What was talked about with an agent, the latest first. */
export function AgentHistory({ conversations, agentId }: AgentHistoryProps) {
  const t = useTranslate();
  const language = useLanguage();
  // Renews the time each minute (60,000 ms), so that words such as "5 minutes ago" don't go stale
  // on an open page.
  const now = useNow(60_000);
  const navigate = useNavigate();
  // Kept between renders, so that the minute's tick doesn't build a new cell and sort again. With
  // the times 100 and 300, b - a puts 300 first.
  const withAgent$ = useMemo(
    () =>
      derive(() =>
        [...conversations.values()]
          .filter((conversation) => conversation.agentId === agentId)
          .toSorted((a, b) => b.timestamp - a.timestamp),
      ),
    [conversations, agentId],
  );
  const withAgent = useValue(withAgent$);
  if (withAgent.length === 0) return <p className={styles.none}>{t("chatAgent.noHistory")}</p>;
  // Titles can be of any length, so both the tooltip and the visible text are shortened. A
  // timestamp of 0 shows no time at all, where it would otherwise read as a date in 1970.
  return withAgent.map(({ id, title, timestamp }) => (
    <ListRow
      key={id}
      icon="i-hugeicons:bubble-chat"
      title={shownLine(title)}
      onClick={() => void navigate(conversationPath(id))}
      actions={
        timestamp > 0 && <time className={styles.time}>{formatTimeFromNow(timestamp, language, now)}</time>
      }
    >
      {shownLine(title)}
    </ListRow>
  ));
}
