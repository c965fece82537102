/*
 * Gives a page three ways to a new agent: a dialog that generates one, a set of default texts, and
 * JSON from the clipboard. All of them end in add, which stores the proposal and then opens the
 * agent's page. The default and the clipboard way share one run, which also supplies isBusy; the
 * dialog is handed add itself. The caller has to place the returned dialog somewhere, or generate
 * shows nothing.
 */
import { type ReactNode, useState } from "react";
import { useNavigate } from "react-router";
import { tryParseJson } from "#/base/json";
import { deployment } from "#/pages/client/deployment";
import { agentPath } from "#/pages/client/routes";
import { readClipboardText } from "#/pages/kit/clipboard-text";
import { useAction } from "#/pages/kit/use-action";
import { useIsShown } from "#/pages/kit/use-is-shown";
import { useTranslate } from "#/pages/kit/use-translate";
import type { ChatStore } from "../../data/chat-store";
import { type AgentProposal, parseChatAgent } from "../../data/transport/chat-agent";
import { GenerateAgentDialog } from "./dialogs/generate-agent-dialog";

export interface AddingAgents {
  readonly isBusy: boolean;
  readonly generate: () => void;
  readonly createDirectly: () => void;
  readonly paste: () => void;
  /** Stands anywhere on the page. */
  readonly dialog: ReactNode;
}

/** The ways to a new agent. Each leads to its page. */
export function useAddingAgents(chatStore: ChatStore): AddingAgents {
  const t = useTranslate();
  const navigate = useNavigate();
  const isShown = useIsShown();
  const { isBusy, run } = useAction();
  const [isGenerating, setIsGenerating] = useState(false);

  async function add(proposal: AgentProposal): Promise<void> {
    const agentId = await chatStore.chatAgentsStore.createCustomAgent(proposal);
    // Checked after the wait: if the view has gone in the meantime, the agent is still created,
    // but the user isn't pulled away to its page.
    if (isShown()) void navigate(agentPath(agentId));
  }

  async function addCopied(): Promise<void> {
    const copied = parseChatAgent(tryParseJson(await readClipboardText()));
    // Thrown, not just returned, so that run sees a failure and the text for a failed paste
    // applies.
    if (!copied) throw new Error("There is no agent on the clipboard");
    await add(copied);
  }

  // A function, because the texts and the site's origin are needed only on a click. It is called
  // inside run, so an address that URL can't parse counts as a failed creation and doesn't break
  // the drawing of the page.
  const simple = () => ({
    name: t("chatAgent.defaultAgentName"),
    description: t("chatAgent.defaultDescription"),
    prompt: t("chatAgent.defaultPrompt"),
    startMessages: [
      t("chat.prompt-remove-background-description", {
        productSite: new URL(deployment().productSiteURL).origin,
      }),
    ],
  });
  return {
    isBusy,
    generate: () => setIsGenerating(true),
    createDirectly: () => void run(() => add(simple()), { failed: t("createFailed") }),
    paste: () => void run(addCopied, { failed: t("pasteFromClipboardFailed") }),
    dialog: isGenerating && (
      <GenerateAgentDialog
        backend={chatStore.chatContainerStore.backend}
        onGenerated={add}
        onClose={() => setIsGenerating(false)}
      />
    ),
  };
}
