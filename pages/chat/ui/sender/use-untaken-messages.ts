import { useEffect } from "react";
import type { Writable } from "#/base/cell";
import { openWindows } from "#/pages/client/open-windows";
import type { ChatStore } from "../../data/chat-store";
import type { SenderPrefill } from "../../data/conversations/conversation";
import type { ChatMessage } from "../../data/conversations/messages/chat-message";
import type { UntakenMessage } from "../../data/conversations/untaken-messages";
import { isLocalMessage } from "../../data/transport/plain-message";
import { findReplyEnd } from "../../render/reply-end";
import { type SenderDraft, senderDrafts } from "./sender-drafts";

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

/**
 * Brings messages back to the sender that the service doesn't have: they were refused, or the page ended before they left.
 * The last question of a conversation comes back, too, when its answer has failed and nothing else is written there.
 */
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
      // What was being written in a conversation that is nowhere comes along: nobody can open that any more.
      const nowhere = new Set(returned.map((sent) => sent.conversationId));
      nowhere.delete(conversationId ?? "");
      const written = [...returned, ...[...nowhere].map((id) => senderDrafts.load(id))];
      prefill$.set({
        text: written.flatMap(({ text }) => text || []).join("\n\n"),
        attachments: written.flatMap(({ attachments }) => attachments),
        isReturned: true,
      });
      for (const id of nowhere) senderDrafts.clear(id);
    };
    void takeBackLost();
    return () => void (isOver = true);
  }, [chatStore, conversationId, isBusy, isUnavailable, prefill$]);
}

function takeBack(
  { conversationStore, chatContainerStore, untakenMessages }: ChatStore,
  conversationId: string | undefined,
  { isUnavailable, lost }: { readonly isUnavailable: boolean; readonly lost: readonly UntakenMessage[] },
) {
  const find = (id = "") => conversationStore.getConversation(id);
  return lost.filter((sent) => {
    const messages = find(sent.conversationId)?.messages.peek() ?? [];
    const message = messages.find(({ id }) => id === sent.id);
    const isHere = sent.conversationId === conversationId;
    // Also elsewhere: many a conversation isn't opened again.
    if (message && !isLocalMessage(message)) {
      if (chatContainerStore.processingState$.peek(sent.conversationId) === sent.id) return false;
      const isUnanswered = hasFailed(messages.at(-1)!, sent.id);
      if (isUnanswered && !isHere) return false;
      if (isUnanswered && isEmptyDraft(senderDrafts.load(conversationId))) {
        untakenMessages.giveBack(sent, conversationId);
        return true;
      }
      untakenMessages.remove(sent.id);
      return false;
    }
    const isNowhere = !find(sent.conversationId) && !find(sent.parentConversationId);
    if (!isHere && (conversationId !== undefined || !isNowhere)) return false;
    // It may be among those that couldn't be had.
    if (isHere && !message && isUnavailable) return false;
    untakenMessages.giveBack(sent, conversationId);
    return true;
  });
}

/** Tells whether a message is an answer to this question that has ended with an error. */
function hasFailed(message: ChatMessage, questionId: string): boolean {
  if (message.role !== "assistant" || message.userMessageId !== questionId) return false;
  return findReplyEnd(message.parts$.peek().filter((part) => !part.agentId))?.reason === "error";
}

function isEmptyDraft({ text, attachments, unfinishedFiles }: SenderDraft): boolean {
  return !text && attachments.length + unfinishedFiles.length === 0;
}
