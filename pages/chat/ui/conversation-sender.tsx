/*
 * Joins the message box to the chat store: it reads the store's cells for rendering and turns what
 * the user does into calls on that store. A submitted message passes the login check, then may be
 * carried out as an agent command, and otherwise goes to `startCompletion`; one that is accepted
 * is also recorded in `untakenMessages`. Event handlers read cells with `peek()`, so they see the
 * value at the moment of the event and not that of the last render. While the conversation is
 * empty, agents and their examples are offered around the box, and choosing an agent changes the
 * selected tools with it.
 */
import type { RefObject } from "react";
import { experimentalEnabled$ } from "#/pages/client/preferences";
import { readExamples } from "#/pages/client/records/agent";
import { useLayoutOutletContext } from "#/pages/kit/layout-outlet-context";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { ChatStore } from "../data/chat-store";
import type { ChatAgent } from "../data/transport/chat-agent";
import { useMessageContext } from "../render/message-context";
import { AgentExamples } from "./agents/examples/agent-examples";
import { useAgentCommand } from "./agents/use-agent-command";
import { ChatSender } from "./sender/chat-sender";
import { ChatToolsSelector } from "./sender/chat-tools-selector";
import { QuickAccessAgents } from "./sender/quick-access-agents";
import type { SenderMessage } from "./sender/sender-state";
import { useUntakenMessages } from "./sender/use-untaken-messages";

interface ConversationSenderProps {
  readonly chatStore: ChatStore;
  /** Nothing has been said yet. */
  readonly isEmpty: boolean;
  readonly dropArea: RefObject<HTMLElement | null>;
  /**
   * Called once `startCompletion` has accepted a message. A message that was carried out as an
   * agent command doesn't lead here.
   */
  readonly onSent: () => void;
  /**
   * Without it the workflow prompt isn't offered.
   */
  readonly onOpenWorkflow: ((conversationId: string) => void) | undefined;
}

/** The sender of the open conversation, or of the next one. */
export function ConversationSender(props: ConversationSenderProps) {
  const { chatStore, isEmpty, dropArea, onSent, onOpenWorkflow } = props;
  const t = useTranslate();
  const { isRunning$, viewUsage } = useMessageContext();
  // Both the layout context and its login request may be absent. `send` then still refuses a user
  // who isn't logged in, but nothing is opened.
  const requireLogin = useLayoutOutletContext()?.requireLogin;
  const { conversationStore, isAuthenticated, cloudPackageInfoStore, untakenMessages } = chatStore;
  const { current$, conversationLoading$, conversationUnavailable$ } = conversationStore.$;
  // These cells are written as well as read: `chooseAgent` sets the tools and the agent id.
  const { chatTools$, prefillData$, agentId$ } = conversationStore.$$;
  const isAnswering = useValue(isRunning$);
  const agent = useValue(conversationStore.$.agent$);
  const quickAccessAgents = useValue(chatStore.chatAgentsStore.$.quickAccessAgentList$);
  const carryOut = useAgentCommand(chatStore);
  const isExperimental = useValue(experimentalEnabled$);
  const conversationId = useValue(current$);
  const isLoading = useValue(conversationLoading$);
  useUntakenMessages(chatStore, {
    conversationId,
    isBusy: isLoading || isAnswering,
    isUnavailable: useValue(conversationUnavailable$),
    prefill$: prefillData$,
  });

  /** The tools of an agent come and go with it. */
  function chooseAgent(next: ChatAgent | undefined): void {
    // Takes away the tools of the agent chosen so far, even one that the user had also picked by
    // hand. With tools [a, b], an old agent that has b and a new one that has c, [a] is left here
    // and [a, c] is set below. Without an old agent all tools stay.
    const ownTools = chatTools$.peek().filter((tool) => !agent?.chatTools.includes(tool));
    // The set drops a tool that the user has already picked and that the next agent brings too.
    chatTools$.set([...new Set([...ownTools, ...(next?.chatTools ?? [])])]);
    agentId$.set(next?.agentId);
  }

  // Answers whether the message was dealt with, as a command or as a completion. It is false when
  // the user isn't logged in or the store starts nothing.
  function send(message: SenderMessage): boolean {
    if (!isAuthenticated) {
      requireLogin?.();
      return false;
    }
    // A command ends here: no completion is started and nothing is recorded as untaken.
    if (carryOut(message)) return true;
    const { text, attachments } = message;
    // Has to be read before `startCompletion`, because the current id may be another one
    // afterwards, as when the first message opens a conversation. Both ids go into the record.
    const openId = current$.peek();
    const sent = chatStore.startCompletion({
      input: text,
      attachments,
      selectedPackages: chatTools$.peek(),
      deepSearchEnabled: chatStore.$$.deepSearchEnabled$.peek(),
    });
    if (!sent) return false;
    // Relies on a conversation being current as soon as `startCompletion` has answered with a
    // result. The attachments are copied below, so later changes to the list of the message don't
    // reach the record.
    const conversationId = current$.peek()!;
    untakenMessages.add(
      { id: sent.userMessageId, conversationId, text, attachments: [...attachments] },
      openId,
    );
    onSent();
    return true;
  }

  return (
    <ChatSender
      conversationId={conversationId}
      newConversationTick={useValue(chatStore.$.newConversationTick$)}
      onSend={send}
      onEmptied={() => {
        // The id is read when the box is emptied, so what is discarded belongs to the conversation
        // that is open then.
        untakenMessages.discard(current$.peek());
        chatStore.builtInSkills.forgetNextTurn(current$.peek());
      }}
      onStop={() => chatStore.abort()}
      isAnswering={isAnswering}
      disabled={isLoading}
      prefill$={prefillData$}
      dropArea={dropArea}
      agentId={useValue(agentId$)}
      slotConfig={isEmpty ? agent?.slotConfig : undefined}
      prompts={
        isExperimental && !isEmpty && conversationId && onOpenWorkflow
          ? [
              {
                key: "solidify-workflow",
                description: t("chat.sender.solidify-workflow"),
                // The condition above has made sure that there is an id and a handler, and both
                // are constants of this render, so the click can use them unchecked.
                onClick: () => onOpenWorkflow(conversationId),
              },
            ]
          : undefined
      }
      above={
        isEmpty &&
        agent && (
          <AgentExamples
            centred
            limit={3}
            examples={readExamples(agent.examples)}
            onChoose={(prefill) => conversationStore.prefillSender({ ...prefill, exampleOf: agent.agentId })}
          />
        )
      }
      below={
        isEmpty && <QuickAccessAgents agents={quickAccessAgents} chosen={agent} onChoose={chooseAgent} />
      }
      onNewConversation={() => chatStore.newConversation(true)}
      onViewUsage={viewUsage}
      aiSettings={isExperimental ? chatStore.aiSettingsStore : undefined}
      requireLogin={isAuthenticated ? undefined : requireLogin}
    >
      <ChatToolsSelector tools$={chatTools$} packages={cloudPackageInfoStore} />
    </ChatSender>
  );
}
