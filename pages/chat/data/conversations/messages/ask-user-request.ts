import type { ChatPart, ChatPartOf } from "#/pages/client/records/part";
import { isFinished } from "../../transport/plain-message";

/** Questions of the service that the user answers in the middle of a turn. */
export type AskUserQuestionRequest = ChatPartOf<"request">;

/** The last questions of a reply that aren't answered, unless it has ended. It may have asked twice at once. */
export function findPendingAskUserRequest(parts: readonly ChatPart[]): AskUserQuestionRequest | undefined {
  const request = parts.findLast(
    (part) => part.kind === "request" && part.name === "ask_user_questions" && !part.done,
  );
  return request?.kind === "request" && !isFinished(parts) ? request : undefined;
}
