/*
 * Shows the agent proposed in the conversation store and lets the user accept or cancel it. The
 * proposal's cell is the only state: cancelling sets it to undefined, and the panel then draws
 * nothing. Accepting goes through the chat store, which answers with the id of the agent to open.
 */
import { useNavigate } from "react-router";
import { shownLine } from "#/base/foreign-text/shown-line";
import { agentPath } from "#/pages/client/routes";
import { ActionButton } from "#/pages/kit/action-button";
import { Button } from "#/pages/kit/button";
import { InSteps } from "#/pages/kit/in-steps";
import { useIsShown } from "#/pages/kit/use-is-shown";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { ChatMarkdown } from "#/pages/preview/markdown/chat-markdown";
import { TextLines } from "#/pages/preview/plain-text";
import type { ChatStore } from "../../data/chat-store";
import { AgentIcon } from "../../render/agent-icon";
import styles from "./agent-creation-preview.module.css";

/** A proposed agent beside the chat, until the user has decided about it. */
export function AgentCreationPreview({ chatStore }: { readonly chatStore: ChatStore }) {
  const t = useTranslate();
  const navigate = useNavigate();
  const isShown = useIsShown();
  const { agentCreationPreview$ } = chatStore.conversationStore.$$;
  const proposal = useValue(agentCreationPreview$);
  // Every hook stands above this return, as React needs the same hooks in the same order whether
  // or not there is a proposal.
  if (!proposal) return null;
  // A proposal may come without start messages. The empty list lets the length check below leave
  // out their heading and gives InSteps nothing to draw.
  const { name, icon, description, prompt, startMessages = [] } = proposal;

  async function create(): Promise<void> {
    // The proposal isn't passed along, so what is submitted is up to the store and not to the
    // values drawn here.
    const agentId = await chatStore.submitAgentCreation();
    // Without an id there is no page to go to. The view is asked only after the wait, since the
    // user may have left it by then; the agent's page then doesn't open by itself.
    if (agentId && isShown()) void navigate(agentPath(agentId));
  }

  return (
    <aside className={styles.preview} aria-labelledby="agent-creation-preview">
      <header className={styles.head}>
        <h2 id="agent-creation-preview">{t("chat.agent.creation-preview.title")}</h2>
        <Button small onClick={() => agentCreationPreview$.set(undefined)}>
          {t("chat.agent.creation-preview.cancel")}
        </Button>
        <ActionButton small variant="primary" action={create}>
          {t("chat.agent.creation-preview.submit")}
        </ActionButton>
      </header>
      <div className={styles.agent}>
        <div className={styles.icon}>
          <AgentIcon icon={icon} />
        </div>
        <h3 className={styles.name}>{shownLine(name)}</h3>
        {description && <ChatMarkdown content={description} />}
        <h4>{t("chat.agent.prompt")}</h4>
        <ChatMarkdown content={prompt} showsMarkup />
        {startMessages.length > 0 && <h4>{t("chat.agent.start-messages")}</h4>}
        <InSteps
          items={startMessages}
          draw={(message, index) => (
            <p key={index} className={styles.message}>
              <TextLines text={message} />
            </p>
          )}
        />
      </div>
    </aside>
  );
}
