import { useMemo } from "react";
import { type NavigateFunction, useNavigate } from "react-router";
import { derive } from "#/base/cell";
import { makeBackToChatState, routes } from "#/pages/client/routes";
import { ChatTopBar } from "#/pages/kit/top-bar";
import type { ChatStore } from "../data/chat-store";
import { MessageContext, type MessageSurroundings } from "../render/message-context";
import styles from "./chat-page.module.css";
import { ChatPanel } from "./chat-panel";
import { useConversationAddress } from "./conversation-address";
import { ModelChoice } from "./top-bar/model-choice";
import { useWebStore } from "./web-store-provider";

/** Where people talk with the assistant: a new conversation, or the one that the address names. */
export function ChatPage() {
  const { chatStore } = useWebStore();
  const navigate = useNavigate();
  const surroundings = useMemo(() => surroundingsOf(chatStore, navigate), [chatStore, navigate]);
  useConversationAddress(chatStore);
  return (
    <MessageContext value={surroundings}>
      <main className={styles.page}>
        <ChatTopBar>
          <ModelChoice settings={chatStore.aiSettingsStore} />
        </ChatTopBar>
        <ChatPanel chatStore={chatStore} />
      </main>
    </MessageContext>
  );
}

function surroundingsOf(chatStore: ChatStore, navigate: NavigateFunction): MessageSurroundings {
  const { conversationStore, chatAgentsStore, chatContainerStore } = chatStore;
  const { current$, agent$ } = conversationStore.$;
  return {
    isRunning$: derive(() => chatContainerStore.processingState$.has(current$.value ?? "")),
    agent$,
    viewAgent: (agentId) => chatAgentsStore.viewAgentDetail(agentId),
    quoteImage: (image) => conversationStore.prefillSender({ attachments: [image] }),
    retryImages: (userMessageId) => void chatStore.retryImageGeneration(userMessageId),
    viewUsage: () => void navigate(routes.billing, { state: makeBackToChatState(location) }),
  };
}
