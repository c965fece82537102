/*
 * Draws the user's agents as two foldable groups, the pinned ones above their own. The list reads
 * its values from the store and hands them down, and a group keeps for itself just whether it is
 * open. Choosing a row navigates to the agent's path, and the row is marked as current once the
 * caller passes that id back as the shown one. Rows hold a trigger only: the menu they open is
 * mounted once beside the groups, so a group drawn without that menu would have buttons that open
 * nothing.
 */
import clsx from "clsx";
import { type ReactNode, useId, useState } from "react";
import { useNavigate } from "react-router";
import { shownLine } from "#/base/foreign-text/shown-line";
import { agentPath } from "#/pages/client/routes";
import { ListRow } from "#/pages/kit/list-row";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { ChatAgentsStore } from "../../data/agents/chat-agents-store";
import type { ChatAgent } from "../../data/transport/chat-agent";
import { AgentIcon } from "../../render/agent-icon";
import { AgentMenu, AgentMenuTrigger } from "./agent-menu";
import styles from "./agent-list.module.css";

interface AgentListProps {
  readonly store: ChatAgentsStore;
  /**
   * Undefined marks no row, since no agent's id equals it.
   */
  readonly shownId: string | undefined;
}

/** The user's agents, those they have pinned first. */
export function AgentList({ store, shownId }: AgentListProps) {
  const t = useTranslate();
  const pinned = useValue(store.$.pinAgentList$);
  const own = useValue(store.$.customAgentList$);
  // Goes to the second group alone. An agent whose id is in here gets a pin mark among the user's
  // own, while the first group gets no ids and so marks nothing: there all are pinned.
  const pinnedIds = useValue(store.$.pinAgents$);
  return (
    <>
      {pinned.length > 0 && (
        <AgentGroup title={t("chatAgent.pinnedAgents")} agents={pinned} shownId={shownId} />
      )}
      <AgentGroup title={t("chatAgent.myAgents")} agents={own} pinnedIds={pinnedIds} shownId={shownId} />
      <AgentMenu store={store} />
    </>
  );
}

interface AgentGroupProps {
  readonly title: ReactNode;
  readonly agents: readonly ChatAgent[];
  /** Those to mark, where not all are pinned. */
  readonly pinnedIds?: ReadonlySet<string>;
  readonly shownId: string | undefined;
}

function AgentGroup({ title, agents, pinnedIds, shownId }: AgentGroupProps) {
  const t = useTranslate();
  const navigate = useNavigate();
  // Each group starts open and folds by itself. The pinned group is unmounted when its last agent
  // goes, so it is open again when the next one is pinned.
  const [isOpen, setIsOpen] = useState(true);
  // Ties the button to the list it folds, and has to differ between the groups. The folded list is
  // hidden but stays in the document, so aria-controls still has an element to point to.
  const id = useId();
  return (
    <section className={styles.group}>
      <h2>
        <button
          type="button"
          className={styles.toggle}
          aria-expanded={isOpen}
          aria-controls={id}
          onClick={() => setIsOpen(!isOpen)}
        >
          <i className={isOpen ? "i-hugeicons:arrow-down-01" : "i-hugeicons:arrow-right-01"} aria-hidden />
          {title}
        </button>
      </h2>
      <ul id={id} className={styles.agents} hidden={!isOpen}>
        {agents.map((agent) => (
          <li key={agent.agentId} data-agent-id={agent.agentId}>
            <ListRow
              className={styles.agent}
              icon={<AgentIcon icon={agent.icon} />}
              current={agent.agentId === shownId}
              title={shownLine(agent.name)}
              onClick={() => void navigate(agentPath(agent.agentId))}
              actions={
                <>
                  {pinnedIds?.has(agent.agentId) && (
                    <i
                      className={clsx("i-hugeicons:pin", styles.pin)}
                      role="img"
                      aria-label={t("chatAgent.pinnedAgents")}
                    />
                  )}
                  <AgentMenuTrigger agent={agent} />
                </>
              }
            >
              {shownLine(agent.name)}
              <small>{shownLine(agent.description ?? "") || t("chatAgent.noDescription")}</small>
            </ListRow>
          </li>
        ))}
      </ul>
    </section>
  );
}
