/*
 * Turns a typed command into a proposal for an agent, and reports on its progress by toasts. The
 * returned function answers at once, while the proposal goes on in the background.
 */
import { failureText } from "#/pages/client/failure-text";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";
import { parseAgentSlashCommand } from "../../data/agents/agent-slash-command";
import type { ChatStore } from "../../data/chat-store";
import { changeDraft } from "../sender/change-draft";
import type { SenderMessage } from "../sender/sender-state";

/**
 * Has an agent proposed for "/create-agent" and a description. Answers whether a text is that; if nothing comes of it, the
 * message returns to the sender.
 */
export function useAgentCommand(chatStore: ChatStore): (message: SenderMessage) => boolean {
  const t = useTranslate();

  async function propose(description: string, message: SenderMessage): Promise<void> {
    // All toasts of one proposal share this key, so the outcome is reported under the same key as
    // the progress.
    const key = "agent-command";
    const { current$ } = chatStore.conversationStore.$;
    // Must be read before the wait, as the user may move to another conversation meanwhile. The
    // message then goes into the draft of the conversation it was written in.
    const writtenIn = current$.peek();
    toast.info(t("chatAgent.conversational.generating"), { key, seconds: 600 });
    try {
      const isProposed = await chatStore.proposeAgent(description);
      if (isProposed) return toast.close(key);
      toast.error(t("chatAgent.aiGenerate.parseFailed"), { key });
    } catch (error) {
      toast.error(failureText(error, t), { key });
    }
    // Reached both when nothing was proposed and when the call threw; success has returned above.
    const prefill = { ...message, isReturned: true };
    if (current$.peek() === writtenIn) chatStore.conversationStore.prefillSender(prefill);
    else changeDraft(writtenIn, { kind: "prefilled", prefill });
  }

  return (message) => {
    const { type, argument = "" } = parseAgentSlashCommand(message.text) ?? {};
    if (type !== "create-agent") return false;
    // A bare command gets a hint and the answer false, whereas one with a description answers true
    // before the proposal is done.
    if (argument) void propose(argument, message);
    else toast.info(t("chatAgent.aiGenerate.hint"), { key: type });
    return argument !== "";
  };
}
