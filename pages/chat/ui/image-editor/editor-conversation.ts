import { cell, derive, type Readable, type Writable } from "#/base/cell";
import type { AttachmentRef } from "#/pages/client/records/part";
import type { Picture } from "#/pages/preview/pictures/picture";
import type { ChatStore } from "../../data/chat-store";
import { uploadAttachment } from "../attachments/upload-attachment";
import { collectEditableImages } from "./reply-pictures";

export type UploadPhase = "compressing" | "uploading";

/** The conversation whose pictures are edited. Edits are asked for in it, whatever else is open meanwhile. */
export interface EditorConversation {
  /** What was written and not sent. The editor goes whenever something else is opened. */
  readonly draft$: Writable<string>;
  readonly isRunning$: Readable<boolean>;
  /** Answers where the assistant finds the picture. */
  readonly upload: (image: File, onPhase: (phase: UploadPhase) => void) => Promise<string>;
  /** Answers the id of the message. */
  readonly send: (input: string, attachments: readonly AttachmentRef[]) => string | undefined;
  /** The pictures that the answer to a message has brought; nothing as long as some may still come. */
  readonly answerTo: (userMessageId: string) => Readable<readonly Picture[] | undefined>;
}

const drafts = new Map<string, Writable<string>>();

export function editorConversation(chatStore: ChatStore, conversationId: string): EditorConversation {
  const { processingState$ } = chatStore.chatContainerStore;
  const { conversations } = chatStore.conversationStore.$;
  const draft$ = drafts.get(conversationId) ?? cell("");
  drafts.set(conversationId, draft$);
  return {
    draft$,
    isRunning$: derive(() => processingState$.has(conversationId)),
    // It goes on when the editor is closed: the user has asked for the edit.
    upload: (image, onPhase) =>
      uploadAttachment(image, ({ kind }) => onPhase(kind), new AbortController().signal),
    send: (input, attachments) =>
      chatStore.startCompletion({ conversationId, input, attachments })?.userMessageId,
    answerTo: (userMessageId) =>
      derive(() => {
        const isRunning = processingState$.get(conversationId) === userMessageId;
        const reply = conversations
          .get(conversationId)
          ?.messages.value.findLast(
            (message) => message.role === "assistant" && message.userMessageId === userMessageId,
          );
        const pictures = reply ? collectEditableImages(reply.parts$.value) : [];
        return isRunning && pictures.length === 0 ? undefined : pictures;
      }),
  };
}
