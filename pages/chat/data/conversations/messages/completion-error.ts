import { errorMessageOf } from "#/base/error-message";
import { ConnectionError } from "#/pages/client/connection-error";
import { detectPaymentRequired } from "#/pages/client/payment-required";
import { RequestError } from "#/pages/client/request-error";
import chatDefaults from "#/texts/source/tables/chat-defaults";
import { tableTranslate } from "#/texts/table-translate";

type CompletionErrorCode =
  | "CHAT_COMPLETION_PAYMENT_REQUIRED"
  | "CHAT_COMPLETION_TIMEOUT"
  | "CHAT_COMPLETION_INTERRUPTED"
  | "CHAT_COMPLETION_FAILED";

/** Why there is no answer, as the conversation shows it: a code, by which it is explained, and a message. */
export function completionErrorText(error: unknown, language: string): string {
  const text = errorMessageOf(error);
  if (detectPaymentRequired(error) ?? detectPaymentRequired(text)) {
    return coded(
      "CHAT_COMPLETION_PAYMENT_REQUIRED",
      tableTranslate(chatDefaults, language)("paymentRequired"),
    );
  }
  if (text.includes("Request timeout:")) {
    return coded(
      "CHAT_COMPLETION_TIMEOUT",
      "The completion request timed out while waiting for model response.",
    );
  }
  const isUnanswered = error instanceof ConnectionError;
  if (isUnanswered || interruptions.some((interruption) => text.includes(interruption))) {
    return coded(
      "CHAT_COMPLETION_INTERRUPTED",
      "Connection was interrupted during completion. Please retry.",
    );
  }
  // By the status one is offered to sign in, whatever words the service has for it.
  const isSignedOut = error instanceof RequestError && error.status === 401;
  return coded("CHAT_COMPLETION_FAILED", isSignedOut ? `HTTP 401: ${text}` : text);
}

/** The same for a conversation that isn't there any more. */
export function conversationGoneText(language: string): string {
  return coded("CHAT_COMPLETION_FAILED", tableTranslate(chatDefaults, language)("conversationGone"));
}

const interruptions = [
  "Connection interrupted while waiting for",
  "WebSocket reconnection failed",
  "WebSocket connection failed",
];

function coded(code: CompletionErrorCode, message: string): string {
  return `${code}: ${message}`;
}
