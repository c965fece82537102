import { senderDrafts } from "./sender-drafts";
import { attachedFiles, openSender, reduceSender, type SenderEvent } from "./sender-state";

/** Lets something happen in a conversation whose sender doesn't show: it is there once the sender does. */
export function changeDraft(conversationId: string | undefined, event: SenderEvent): void {
  const draft = senderDrafts.load(conversationId);
  const state = reduceSender(openSender(draft), event);
  const { attachments, example } = attachedFiles(state);
  senderDrafts.saveText(conversationId, state.text);
  senderDrafts.saveAttachments(conversationId, { ...draft, attachments, example });
}
