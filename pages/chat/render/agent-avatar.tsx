/*
 * Links the icon of the message's agent to that agent's page, with the agent's name as label and
 * tooltip.
 */
import { Link } from "react-router";
import { shownLine } from "#/base/foreign-text/shown-line";
import { agentPath } from "#/pages/client/routes";
import { useValue } from "#/pages/kit/use-value";
import { AgentIcon } from "./agent-icon";
import { useMessageContext } from "./message-context";
import styles from "./agent-avatar.module.css";

/** The agent that replies, beside its reply. A plain conversation has none. */
export function AgentAvatar() {
  const { agent$ } = useMessageContext();
  const agent = useValue(agent$);
  // This return must stay below the hooks, since React needs them called in the same order on each
  // render.
  if (!agent) return null;
  const { agentId, name, icon } = agent;
  return (
    <Link
      className={styles.agent}
      to={agentPath(agentId)}
      aria-label={shownLine(name)}
      title={shownLine(name)}
    >
      <AgentIcon icon={icon} />
    </Link>
  );
}
