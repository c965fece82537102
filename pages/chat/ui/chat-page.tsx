import { useMemo } from "react";
import { useNavigate } from "react-router";
import { makeBackToChatState, routes, tryPackagePath } from "#/pages/client/routes";
import { useLayoutOutletContext } from "#/pages/kit/layout-outlet-context";
import { ChatTopBar } from "#/pages/kit/top-bar";
import { useWebStore } from "#/pages/session/web-store-provider";
import { chatStoreOf } from "../data/chat-store-of";
import { MessageContext } from "../render/message-context";
import { AgentCreationPreview } from "./agents/agent-creation-preview";
import styles from "./chat-page.module.css";
import { ChatPanel } from "./chat-panel";
import { createMessageContext } from "./message-context";
import { ModelChoice } from "./top-bar/model-choice";
import { useChatAddress } from "./use-chat-address";

/** Where people talk with the assistant: a new conversation, or the one that the address names. */
export function ChatPage() {
  const chatStore = chatStoreOf(useWebStore());
  const navigate = useNavigate();
  const requireLogin = useLayoutOutletContext()?.requireLogin;
  const messageContext = useMemo(() => {
    const leaveFor = (path: string) => void navigate(path, { state: makeBackToChatState(location) });
    return createMessageContext(chatStore, {
      viewUsage: () => leaveFor(routes.billing),
      viewPackage: (packageName) => leaveFor(tryPackagePath(packageName)),
      signIn: requireLogin && (() => requireLogin()),
    });
  }, [chatStore, navigate, requireLogin]);
  useChatAddress(chatStore);
  return (
    <MessageContext value={messageContext}>
      <main className={styles.page}>
        <ChatTopBar>
          <ModelChoice settings={chatStore.aiSettingsStore} />
        </ChatTopBar>
        <div className={styles.columns}>
          <ChatPanel chatStore={chatStore} />
          <AgentCreationPreview chatStore={chatStore} />
        </div>
      </main>
    </MessageContext>
  );
}
