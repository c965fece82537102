import { useMemo } from "react";
import { useNavigate } from "react-router";
import { makeBackToChatState, routes } from "#/pages/client/routes";
import { ChatTopBar } from "#/pages/kit/top-bar";
import { MessageContext } from "../render/message-context";
import styles from "./chat-page.module.css";
import { ChatPanel } from "./chat-panel";
import { messageSurroundings } from "./message-surroundings";
import { ModelChoice } from "./top-bar/model-choice";
import { useChatAddress } from "./use-chat-address";
import { useWebStore } from "./web-store-provider";

/** Where people talk with the assistant: a new conversation, or the one that the address names. */
export function ChatPage() {
  const { chatStore } = useWebStore();
  const navigate = useNavigate();
  const surroundings = useMemo(() => {
    const viewUsage = () => void navigate(routes.billing, { state: makeBackToChatState(location) });
    return messageSurroundings(chatStore, viewUsage);
  }, [chatStore, navigate]);
  useChatAddress(chatStore);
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
