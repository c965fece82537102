import type { ReactiveList } from "#/base/reactive-list";
import type { AttachmentRef, ChatPart } from "#/pages/client/records/part";
import { localErrorId } from "../../transport/plain-message";
import { type ChatMessage, toLiveMessage, type UserMessage } from "./chat-message";
import { findMessage } from "./live-messages";

/** The user's message as it stands in the conversation until the service sends it back. */
export function createLocalUserMessage(
  id: string,
  text: string,
  attachments: readonly AttachmentRef[] = [],
  retry: Omit<UserMessage["metadata"], "turnId"> = {},
): ChatMessage {
  const found = attachments.filter(({ path, url }) => path || url);
  const isGallery = found.length > 1 && found.every((file) => isImage(file) && file.display !== "inline");
  const contents = isGallery ? [found] : found;
  return toLiveMessage({
    id,
    role: "user",
    metadata: { ...retry, turnId: -1 },
    parts: [
      ...contents.map((content): ChatPart => ({ kind: "attachment", content })),
      { kind: "text", text },
    ],
  });
}

function isImage({ path, url = "" }: AttachmentRef): boolean {
  return /^[^?#]*\.(jpe?g|png|gif|bmp|webp)([?#]|$)/i.test(path || url);
}

/**
 * Shows why a user's message has no answer, or no whole one, or takes that away again. It is a message of its own behind
 * the reply: the reply itself may still go on.
 */
export function showLocalError(
  messages: ReactiveList<ChatMessage>,
  userMessageId: string,
  errorText: string | undefined,
): void {
  const id = localErrorId(userMessageId);
  const [shown] = findMessage(messages, id)?.parts$.peek() ?? [];
  if ((shown?.kind === "error" ? shown.errorText : undefined) === errorText) return;
  const others = messages.peek().filter((message) => message.id !== id);
  const behind = others.findLastIndex(
    (message) =>
      message.id === userMessageId ||
      (message.role === "assistant" && message.userMessageId === userMessageId),
  );
  if (errorText !== undefined && behind >= 0) {
    const error: ChatPart = { kind: "error", errorText };
    others.splice(behind + 1, 0, toLiveMessage({ id, role: "assistant", userMessageId, parts: [error] }));
  }
  messages.replace(others);
}
