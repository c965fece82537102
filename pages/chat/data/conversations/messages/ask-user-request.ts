import type { ChatPart, ChatPartOf } from "#/contracts/chat-data/part";
import { isFinished } from "../../transport/plain-message";

/** Questions of the service that the user answers in the middle of a turn. */
export type AskUserQuestionRequest = ChatPartOf<"request">;

/** The last questions of a reply, unless they are answered or the reply has ended. */
export function findPendingAskUserRequest(parts: readonly ChatPart[]): AskUserQuestionRequest | undefined {
  const request = parts.findLast((part) => part.kind === "request" && part.name === "ask_user_questions");
  return request?.kind === "request" && !request.done && !isFinished(parts) ? request : undefined;
}
