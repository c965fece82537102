import { useEffect } from "react";
import { openWindows } from "#/pages/client/open-windows";
import { useValue } from "#/pages/kit/use-value";
import type { ChatStore } from "../../data/chat-store";
import type { UntakenMessage } from "../../data/conversations/untaken-messages";
import { isLocalMessage } from "../../data/transport/plain-message";

/** Brings messages back to the sender that the service doesn't have: they were refused, or the page ended before they left. */
export function useUntakenMessages(chatStore: ChatStore, isAnswering: boolean): void {
  const { $, conversationStore, dataLoaded } = chatStore;
  const conversationId = useValue(conversationStore.$.current$);
  const isLoading = useValue(conversationStore.$.conversationLoading$);
  const isUnavailable = useValue(conversationStore.$.conversationUnavailable$);
  useEffect(() => {
    if (isLoading || isAnswering) return;
    let isOver = false;
    // What was said in a conversation that is nowhere comes back to the next one.
    const listKnown = conversationId === undefined ? dataLoaded : undefined;
    void Promise.all([openWindows(), listKnown]).then(([windows]) => {
      if (!isOver) giveBack(chatStore, conversationId, { isUnavailable, windows });
    });
    return () => void (isOver = true);
  }, [chatStore, $, conversationStore, dataLoaded, conversationId, isLoading, isUnavailable, isAnswering]);
}

function giveBack(
  { $, conversationStore, untakenMessages }: ChatStore,
  conversationId: string | undefined,
  { isUnavailable, windows }: { readonly isUnavailable: boolean; readonly windows: ReadonlySet<string> },
): void {
  const messages = $.conversationMessages$.peek()?.peek() ?? [];
  const returned: UntakenMessage[] = [];
  for (const sent of untakenMessages.findLost(windows)) {
    const isHere = sent.conversationId === conversationId;
    const isNowhere = !conversationStore.getConversation(sent.conversationId);
    if (!isHere && (conversationId !== undefined || !isNowhere)) continue;
    const message = messages.find(({ id }) => id === sent.id);
    // It may be among those that couldn't be had.
    if (isHere && !message && isUnavailable) continue;
    if (message && !isLocalMessage(message)) {
      untakenMessages.remove(sent.id);
      continue;
    }
    untakenMessages.giveBack(sent, conversationId);
    returned.push(sent);
  }
  if (returned.length === 0) return;
  conversationStore.prefillSender({
    text: returned.map(({ text }) => text).join("\n\n"),
    attachments: returned.flatMap(({ attachments }) => attachments),
    isReturned: true,
  });
}
