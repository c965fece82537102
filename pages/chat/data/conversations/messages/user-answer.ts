import type { ChatMethodParams } from "#/contracts/chat-socket";
import type { AskUserQuestionAnswer } from "#/pages/client/records/part";
import type { AskUserQuestionRequest } from "./ask-user-request";

/** What the user says to a question that the service has asked in mid-turn. */
export type ContinueInput = { readonly toolCallId: string } & (
  | { readonly type: "success"; readonly result?: readonly AskUserQuestionAnswer[] }
  | { readonly type: "error"; readonly errorText?: string }
);

/** The answer as the service takes it. */
export function toAnswerPayload(answer: ContinueInput): ChatMethodParams<"chat.continue">["payload"] {
  return answer.type === "success"
    ? { type: "success", payload: [...(answer.result ?? [])] }
    : { type: "error", error: answer.errorText || "Unknown error" };
}

/** The question as the conversation shows it once it is answered. */
export function answerRequest(
  request: AskUserQuestionRequest,
  answer: ContinueInput,
): AskUserQuestionRequest {
  if (answer.type === "success") {
    const response = { status: "complete" as const, result: [...(answer.result ?? [])] };
    return { ...request, done: true, status: "success", response };
  }
  const { errorText = "" } = answer;
  return {
    ...request,
    done: true,
    status: errorText === "User Rejected" ? "cancelled" : "error",
    errorText,
    response: { status: "failed", error: errorText || "Unknown error" },
  };
}
