import { useEffect } from "react";
import type { Writable } from "#/base/cell";
import { openWindows } from "#/pages/client/open-windows";
import type { ChatStore } from "../../data/chat-store";
import type { SenderPrefill } from "../../data/conversations/conversation";
import type { UntakenMessage } from "../../data/conversations/untaken-messages";
import { isLocalMessage } from "../../data/transport/plain-message";

interface SenderPlace {
  /** Absent for the next one. */
  readonly conversationId: string | undefined;
  /** Its messages are on their way, or one is being answered. */
  readonly isBusy: boolean;
  /** Its messages couldn't be had. */
  readonly isUnavailable?: boolean;
  /** From here the sender takes what comes back. */
  readonly prefill$: Writable<SenderPrefill | undefined>;
}

/** Brings messages back to the sender that the service doesn't have: they were refused, or the page ended before they left. */
export function useUntakenMessages(
  chatStore: ChatStore,
  { conversationId, isBusy, isUnavailable = false, prefill$ }: SenderPlace,
): void {
  useEffect(() => {
    if (isBusy) return;
    let isOver = false;
    // What was said in a conversation that is nowhere comes back to the next one.
    const listKnown = conversationId === undefined ? chatStore.dataLoaded : undefined;
    const takeBackLost = async () => {
      const [windows] = await Promise.all([openWindows(), listKnown]);
      const lost = await chatStore.untakenMessages.findLost(windows);
      const returned = isOver ? [] : takeBack(chatStore, conversationId, { isUnavailable, lost });
      if (returned.length === 0) return;
      prefill$.set({
        text: returned.map(({ text }) => text).join("\n\n"),
        attachments: returned.flatMap(({ attachments }) => attachments),
        isReturned: true,
      });
    };
    void takeBackLost();
    return () => void (isOver = true);
  }, [chatStore, conversationId, isBusy, isUnavailable, prefill$]);
}

function takeBack(
  { conversationStore, untakenMessages }: ChatStore,
  conversationId: string | undefined,
  { isUnavailable, lost }: { readonly isUnavailable: boolean; readonly lost: readonly UntakenMessage[] },
) {
  const find = (id = "") => conversationStore.getConversation(id);
  return lost.filter((sent) => {
    const message = find(sent.conversationId)
      ?.messages.peek()
      .find(({ id }) => id === sent.id);
    // Also elsewhere: many a conversation isn't opened again.
    if (message && !isLocalMessage(message)) {
      untakenMessages.remove(sent.id);
      return false;
    }
    const isHere = sent.conversationId === conversationId;
    const isNowhere = !find(sent.conversationId) && !find(sent.parentConversationId);
    if (!isHere && (conversationId !== undefined || !isNowhere)) return false;
    // It may be among those that couldn't be had.
    if (isHere && !message && isUnavailable) return false;
    untakenMessages.giveBack(sent, conversationId);
    return true;
  });
}
