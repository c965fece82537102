/*
 * Puts a prefill into the conversation store, then goes back to the chat, where the sender can
 * show it.
 */
import { useCallback } from "react";
import { useNavigate } from "react-router";
import { resolveBackToChatPath } from "#/pages/client/routes";
import { useWebStore } from "#/pages/session/web-store-provider";
import { chatStoreOf } from "../data/chat-store-of";
import type { SenderPrefill } from "../data/conversations/conversation";

/** From another page to the open conversation, with something in its sender. */
export function useBeginMessage(): (prefill: SenderPrefill) => void {
  const { conversationStore } = chatStoreOf(useWebStore());
  const navigate = useNavigate();
  return useCallback(
    (prefill) => {
      conversationStore.prefillSender(prefill);
      // Peeked at the time of the call, so the path leads to the conversation open by then, and
      // the caller doesn't render anew whenever that changes.
      const currentConversationId = conversationStore.$.current$.peek();
      void navigate(resolveBackToChatPath({ currentConversationId }));
    },
    [conversationStore, navigate],
  );
}
