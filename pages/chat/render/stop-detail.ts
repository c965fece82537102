import type { PageTranslate } from "#/texts/page-texts";
import { CHAT_ABORT_MESSAGES } from "../data/conversations/messages/abort-messages";

/** Why a reply was stopped, if there is more to say than that it was. */
export function stopDetail(abortMessage: string | undefined, t: PageTranslate): string | undefined {
  const message = abortMessage?.trim();
  if (!message || message === CHAT_ABORT_MESSAGES.user) return undefined;
  return message === CHAT_ABORT_MESSAGES.server ? t("chat.response-stopped-server") : message;
}
