/*
 * Offers pinning, copying as JSON and deleting for whichever agent's row was used. Triggers and
 * menu are joined by one handle shared across the module: a trigger passes its agent as payload,
 * and the menu draws its items from that payload, or none while there is no payload. Changes go to
 * the store, and the lists follow from there.
 */
import { useNavigate } from "react-router";
import { agentPath } from "#/pages/client/routes";
import { confirmAction } from "#/pages/kit/confirmation";
import { createMenuHandle, Menu, MenuContent, MenuItem } from "#/pages/kit/menu";
import { RowMenuTrigger } from "#/pages/kit/row-menu-trigger";
import { useCopy } from "#/pages/kit/use-copy";
import { useReport } from "#/pages/kit/use-report";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { agentToJson } from "../../data/agents/agent-json";
import type { ChatAgentsStore } from "../../data/agents/chat-agents-store";
import type { ChatAgent } from "../../data/transport/chat-agent";

/** One menu serves all rows. */
const handle = createMenuHandle<ChatAgent>();

/**
 * Carries no items itself. It works only while an AgentMenu is mounted, as that is what draws the
 * menu for the payload given here.
 */
export function AgentMenuTrigger({ agent }: { readonly agent: ChatAgent }) {
  const t = useTranslate();
  return <RowMenuTrigger handle={handle} payload={agent} label={t("chatAgent.actions")} />;
}

/** What one can do with an agent of the list. */
export function AgentMenu({ store }: { readonly store: ChatAgentsStore }) {
  const t = useTranslate();
  const copy = useCopy();
  const navigate = useNavigate();
  const report = useReport();
  const pinned = useValue(store.$.pinAgents$);

  // Asks first and removes afterwards. The name goes into the question, the id into the removal.
  function deleteWhenConfirmed({ agentId, name }: ChatAgent): void {
    const question = {
      title: t("chatAgent.deleteTitle"),
      object: name,
      consequence: t("chatAgent.deleteHint"),
      action: t("delete"),
      danger: true,
    };
    void confirmAction(question, async () => {
      // The result decides whether the page is left: without a true one the address stays as it
      // is.
      const isGone = await report(() => store.removeCustomAgent(agentId));
      // Read from the browser after the removal, not from the last draw, because the user may have
      // gone to another agent meanwhile and should stay there. Replacing the history entry keeps
      // Back from leading to the deleted agent.
      if (isGone && location.pathname === agentPath(agentId)) {
        void navigate(agentPath(undefined), { replace: true });
      }
    });
  }

  return (
    <Menu handle={handle}>
      {({ payload: agent }) => (
        <MenuContent align="end">
          {agent && (
            <>
              <MenuItem onClick={() => store.setAgentPinned(agent.agentId, !pinned.has(agent.agentId))}>
                <i className={pinned.has(agent.agentId) ? "i-hugeicons:pin-off" : "i-hugeicons:pin"} />
                {t(pinned.has(agent.agentId) ? "chatAgent.unpin" : "chatAgent.pin")}
              </MenuItem>
              <MenuItem onClick={() => void copy(agentToJson(agent))}>
                <i className="i-hugeicons:copy-01" />
                {t("copyToClipboard")}
              </MenuItem>
              <MenuItem danger onClick={() => deleteWhenConfirmed(agent)}>
                <i className="i-hugeicons:delete-02" />
                {t("delete")}
              </MenuItem>
            </>
          )}
        </MenuContent>
      )}
    </Menu>
  );
}
