import { useEffect, useLayoutEffect, useMemo, useRef } from "react";
import { useLocation, useNavigate, useParams } from "react-router";
import { derive } from "#/base/cell";
import { offeredText } from "#/base/foreign-text/offered-text";
import { takeLinkRequest } from "#/pages/client/link-request";
import { conversationPath, routes } from "#/pages/client/routes";
import { useValue } from "#/pages/kit/use-value";
import type { ChatStore } from "../data/chat-store";

/** The address of what the chat shows: a conversation, or a new one. */
const chatPath = (conversationId: string | undefined) =>
  conversationId === undefined ? routes.chat : conversationPath(conversationId);

/**
 * Keeps the page's address and the open conversation together, whichever of them changes: a link and the way back open
 * conversations, and one that has just begun, or that follows a deleted one, gets its address.
 */
export function useChatAddress(chatStore: ChatStore): void {
  const { conversationStore } = chatStore;
  const { conversationId } = useParams();
  const { pathname, search } = useLocation();
  const navigate = useNavigate();
  const addressed = useRef(conversationId);
  useLayoutEffect(() => {
    addressed.current = conversationId;
  });

  useEffect(() => {
    if (!chatStore.isAuthenticated || conversationId === conversationStore.$.current$.peek()) return;
    if (conversationId === undefined) conversationStore.newConversation();
    else void chatStore.openConversation(conversationId);
  }, [chatStore, conversationStore, conversationId]);

  useEffect(
    () =>
      conversationStore.$.current$.subscribe((id) => {
        const former = addressed.current;
        if (id === former) return;
        // The way back leads to conversations, not to where one began or was deleted.
        const isGone = former === undefined || !conversationStore.getConversation(former);
        void navigate(chatPath(id), { replace: isGone });
      }),
    [conversationStore, navigate],
  );

  const isHere = useValue(
    useMemo(() => {
      const { current$, conversationLoading$, conversationUnavailable$ } = conversationStore.$;
      return derive(
        () =>
          current$.value === conversationId && !conversationLoading$.value && !conversationUnavailable$.value,
      );
    }, [conversationStore, conversationId]),
  );
  useEffect(() => {
    const query = new URLSearchParams(search);
    const request = takeLinkRequest(query);
    if (!request) return;
    // Before the conversation is here, a tool would take the place of those that it has.
    if (request.tool && isHere) conversationStore.addChatTool(request.tool);
    if (request.prompt) conversationStore.prefillSender({ text: offeredText(request.prompt) });
    // A sign-in begins the page anew, and only what was written outlives that.
    if (request.tool && !(isHere && chatStore.isAuthenticated)) query.set("tool", request.tool);
    void navigate({ pathname, search: query.toString() }, { replace: true });
  }, [chatStore, conversationStore, isHere, pathname, search, navigate]);
}
