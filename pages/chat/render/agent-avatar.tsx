import { useValue } from "#/pages/kit/use-value";
import styles from "./agent-avatar.module.css";
import { AgentIcon } from "./agent-icon";
import { useMessageContext } from "./message-context";

/** The agent that replies, beside its reply. A plain conversation has none. */
export function AgentAvatar() {
  const { agent$ } = useMessageContext();
  const agent = useValue(agent$);
  if (!agent) return null;
  const { name, icon } = agent;
  return (
    <div className={styles.agent} role="img" aria-label={name} title={name}>
      <AgentIcon icon={icon} />
    </div>
  );
}
