/*
 * Shows the chosen agent as a removable tag, or else offers the agents as buttons, with a menu for
 * those that don't fit. It keeps no choice itself: a click goes out through `onChoose`, and the
 * view follows once the caller passes another `chosen`.
 */
import { shownLine } from "#/base/foreign-text/shown-line";
import { Button } from "#/pages/kit/button";
import { Menu, MenuContent, MenuItem, MenuTrigger } from "#/pages/kit/menu";
import { useTranslate } from "#/pages/kit/use-translate";
import type { ChatAgent } from "../../data/transport/chat-agent";
import { AgentIcon } from "../../render/agent-icon";
import { IconTag } from "./icon-tag";
import styles from "./quick-access-agents.module.css";

interface QuickAccessAgentsProps {
  /** In the order of their use. */
  readonly agents: readonly ChatAgent[];
  /** With whom the conversation is about to begin. */
  readonly chosen: ChatAgent | undefined;
  /**
   * Gets undefined when the tag is removed, which takes the choice back.
   */
  readonly onChoose: (agent: ChatAgent | undefined) => void;
}

/** So many buttons there are at most. */
const mostVisible = 4;

/** The agents at hand for a new conversation, or the one that was chosen. */
export function QuickAccessAgents({ agents, chosen, onChoose }: QuickAccessAgentsProps) {
  const t = useTranslate();
  // Comes before the check for an empty list, so that a choice can be taken back even when
  // `agents` is empty.
  if (chosen) {
    return (
      <div>
        <IconTag
          icon={<AgentIcon icon={chosen.icon} />}
          name={chosen.name}
          onRemove={() => onChoose(undefined)}
        />
      </div>
    );
  }
  if (agents.length === 0) return null;
  // The menu's trigger takes one of the four places: 4 agents give 4 buttons, but 5 give 3 buttons
  // and 2 entries in the menu.
  const visible = agents.length > mostVisible ? agents.slice(0, mostVisible - 1) : agents;
  // Empty when all fit, and then no menu is drawn.
  const others = agents.slice(visible.length);
  return (
    <div className={styles.agents} role="group" aria-label={t("chatAgent.title")}>
      {visible.map((agent) => (
        <Button key={agent.agentId} small title={agent.description} onClick={() => onChoose(agent)}>
          <AgentIcon icon={agent.icon} /> {shownLine(agent.name)}
        </Button>
      ))}
      {others.length > 0 && (
        <Menu>
          <MenuTrigger render={<Button small variant="quiet" />}>{t("chat.sender.more")}</MenuTrigger>
          <MenuContent side="top" align="end" className={styles.others}>
            {others.map((agent) => (
              <MenuItem key={agent.agentId} onClick={() => onChoose(agent)}>
                <AgentIcon icon={agent.icon} />
                <span className={styles.name}>{shownLine(agent.name)}</span>
              </MenuItem>
            ))}
          </MenuContent>
        </Menu>
      )}
    </div>
  );
}
