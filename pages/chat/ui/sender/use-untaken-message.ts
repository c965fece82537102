import { useEffect } from "react";
import { useValue } from "#/pages/kit/use-value";
import type { ChatStore } from "../../data/chat-store";
import { isLocalMessage } from "../../data/transport/plain-message";
import { senderDrafts } from "./sender-drafts";

/** Brings a message back to the sender that the service doesn't have: it was refused, or the page ended before it left. */
export function useUntakenMessage({ $, conversationStore }: ChatStore, isAnswering: boolean): void {
  const conversationId = useValue(conversationStore.$.current$);
  const isLoading = useValue(conversationStore.$.conversationLoading$);
  const isUnavailable = useValue(conversationStore.$.conversationUnavailable$);
  useEffect(() => {
    if (conversationId === undefined || isLoading || isAnswering) return;
    const sent = senderDrafts.loadSent(conversationId);
    if (!sent) return;
    const message = $.conversationMessages$
      .peek()
      ?.peek()
      .find(({ id }) => id === sent.id);
    // It may be among those that couldn't be had.
    if (!message && isUnavailable) return;
    senderDrafts.saveSent(conversationId, undefined);
    if (message && !isLocalMessage(message)) return;
    const { text, attachments } = sent;
    conversationStore.prefillSender({ text, attachments, isReturned: true });
  }, [$, conversationStore, conversationId, isLoading, isUnavailable, isAnswering]);
}
