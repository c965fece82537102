/*
 * Draws the page of one custom agent, on which its fields are edited in place. Icon and tools are
 * saved through change, which reports failures by itself; the texts go through the store's edits;
 * examples and JSON call the store directly and hand its result back to the part that asked.
 * Talking to the agent or choosing an example first starts a conversation in the chat store and
 * then moves to the chat page.
 */
import { useCallback, useMemo, useState } from "react";
import { useNavigate } from "react-router";
import { deriveWritable } from "#/base/cell";
import { shownLine } from "#/base/foreign-text/shown-line";
import { formatIconSpec } from "#/pages/client/icon-spec";
import { readExamples } from "#/pages/client/records/agent";
import { routes } from "#/pages/client/routes";
import { Badge } from "#/pages/kit/badge";
import { Button } from "#/pages/kit/button";
import { IconButton } from "#/pages/kit/icon-button";
import { IconPickerPopover } from "#/pages/kit/icons/icon-picker-popover";
import { useReport } from "#/pages/kit/use-report";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { ChatStore } from "../../data/chat-store";
import type { ChatAgent } from "../../data/transport/chat-agent";
import { AgentIcon } from "../../render/agent-icon";
import { ChatToolsSelector } from "../sender/chat-tools-selector";
import { AgentHistory } from "./agent-history";
import { AgentText } from "./agent-text";
import { AgentJsonDialog } from "./dialogs/agent-json-dialog";
import { ExamplesSection } from "./examples/examples-section";
import styles from "./agent-detail.module.css";

interface AgentDetailProps {
  readonly chatStore: ChatStore;
  /**
   * The values on the page are drawn from this prop, except for the tools and the pin, which are
   * read from the store. The parent has to pass the newer agent for a saved change to show.
   */
  readonly agent: ChatAgent;
}

/** One of the user's agents: to talk with, and to change in its place. */
export function AgentDetail({ chatStore, agent }: AgentDetailProps) {
  const t = useTranslate();
  const navigate = useNavigate();
  const report = useReport();
  const [isJsonOpen, setIsJsonOpen] = useState(false);
  const { chatAgentsStore: store, conversationStore, cloudPackageInfoStore } = chatStore;
  const { agentId } = agent;
  // Pins are kept as a set of ids in the store and not in the agent, so pinning doesn't go through
  // change.
  const isPinned = useValue(store.$.pinAgents$).has(agentId);
  // Takes just the fields that differ, and callers don't wait for it: a failure goes to report. It
  // must keep its identity between renders, because the cell for the tools is rebuilt whenever it
  // changes.
  const change = useCallback(
    (changes: Partial<ChatAgent>) => void report(() => store.changeCustomAgent(agentId, changes)),
    [store, agentId, report],
  );
  // Reading takes the list from the store's current agent and not from the prop, so two quick
  // removals build on each other: from maps and weather, the first leaves weather and the second
  // nothing. Writing saves the whole new list through change. An agent that is gone or has no
  // tools reads as an empty list.
  const tools$ = useMemo(
    () =>
      deriveWritable<readonly string[]>(
        () => store.customAgent$(agentId).value?.chatTools ?? [],
        (chatTools) => change({ chatTools: [...chatTools] }),
      ),
    [store, agentId, change],
  );
  // Shared by the four text fields: name, description, timing and prompt. Each adds its own field
  // name, which together with the agent's id tells the edits what is being changed. The edits
  // belong to the store, not to this component.
  const text = { edits: store.edits, agentId };

  function talk(): void {
    // The conversation is started before the move, so that the chat page already finds it when it
    // draws.
    chatStore.newAgentConversation(agent);
    void navigate(routes.chat);
  }

  // Description and timing may be missing from an agent and are then passed as empty texts, next
  // to a placeholder. The JSON dialog is mounted only while open, so each opening starts afresh
  // from the agent of that moment. Its save also passes on what was there before, which the other
  // changes on this page don't do.
  return (
    <>
      <article className={styles.agent}>
        <header className={styles.head}>
          <IconPickerPopover onChange={(icon) => change({ icon: formatIconSpec(icon) })}>
            <button type="button" className={styles.icon} aria-label={t("chatAgent.changeIcon")}>
              <AgentIcon icon={agent.icon} />
            </button>
          </IconPickerPopover>
          <div className={styles.name}>
            <AgentText {...text} isTitle field="name" label={t("chatAgent.name")} value={agent.name} />
            <p className={styles.author}>
              {shownLine(agent.author)}
              <Badge variant="secondary">
                {t(agent.public ? "chat.skills.visibility.public" : "chat.skills.visibility.private")}
              </Badge>
            </p>
          </div>
          <div className={styles.actions}>
            <IconButton
              icon="i-hugeicons:source-code"
              label={t("chatAgent.editJson")}
              onClick={() => setIsJsonOpen(true)}
            />
            <IconButton
              icon={isPinned ? "i-hugeicons:pin-off" : "i-hugeicons:pin"}
              label={t(isPinned ? "chatAgent.unpin" : "chatAgent.pin")}
              onClick={() => store.setAgentPinned(agentId, !isPinned)}
            />
          </div>
        </header>
        <AgentText
          {...text}
          field="description"
          label={t("chatAgent.description")}
          value={agent.description ?? ""}
          placeholder={t("chatAgent.noDescription")}
        />
        <ChatToolsSelector tools$={tools$} packages={cloudPackageInfoStore} canAdd />
        <AgentText
          {...text}
          field="timing"
          label={t("chatAgent.timing")}
          value={agent.timing ?? ""}
          placeholder={t("chatAgent.timingPlaceholder")}
        />
        <AgentText {...text} field="prompt" label={t("chatAgent.prompt")} value={agent.prompt} />
        <ExamplesSection
          examples={readExamples(agent.examples)}
          slotConfig={agent.slotConfig}
          onSave={(examples) => store.changeCustomAgent(agentId, { examples: [...examples] })}
          onChoose={(prefill) => {
            // exampleOf stands after the spread, so this agent's id wins over one that the prefill
            // might bring. As in talk, the conversation comes first and the move to the chat
            // second.
            chatStore.newAgentConversationWithPrefill(agent, { ...prefill, exampleOf: agent.agentId });
            void navigate(routes.chat);
          }}
        />
        <section className={styles.section}>
          <header className={styles.sectionHead}>
            <h3>{t("chatAgent.history")}</h3>
          </header>
          <AgentHistory conversations={conversationStore.$.conversations} agentId={agentId} />
        </section>
      </article>
      <footer className={styles.foot}>
        <Button block variant="primary" icon="i-hugeicons:bubble-chat-add" onClick={talk}>
          {t("chat.sider.new-conversation")}
        </Button>
      </footer>
      {isJsonOpen && (
        <AgentJsonDialog
          agent={agent}
          onSave={(changes, before) => store.changeCustomAgent(agentId, changes, before)}
          onClose={() => setIsJsonOpen(false)}
        />
      )}
    </>
  );
}
