import { useEffect, useLayoutEffect, useRef } from "react";
import { useNavigate, useParams } from "react-router";
import { conversationPath, routes } from "#/pages/client/routes";
import type { ChatStore } from "../data/chat-store";

/** The address that shows a conversation, or a new one. */
export function chatPath(conversationId: string | undefined): string {
  return conversationId === undefined ? routes.chat : conversationPath(conversationId);
}

/**
 * Keeps the page's address and the open conversation together, whichever changes: a link and the way back open
 * conversations, and one that begins, or follows a deleted one, gets its address.
 */
export function useConversationAddress(chatStore: ChatStore): void {
  const { conversationId } = useParams();
  const navigate = useNavigate();
  const addressed = useRef(conversationId);
  useLayoutEffect(() => {
    addressed.current = conversationId;
  });

  useEffect(() => {
    const { conversationStore } = chatStore;
    if (!chatStore.isAuthenticated || conversationId === conversationStore.$.current$.peek()) return;
    if (conversationId === undefined) conversationStore.newConversation();
    else void chatStore.openConversation(conversationId);
  }, [chatStore, conversationId]);

  useEffect(
    () =>
      chatStore.conversationStore.$.current$.subscribe((id) => {
        // The place of the page that is left, so that the way back doesn't lead to a conversation that has just begun.
        if (id !== addressed.current) void navigate(chatPath(id), { replace: true });
      }),
    [chatStore, navigate],
  );
}
