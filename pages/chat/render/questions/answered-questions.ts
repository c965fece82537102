import { questionsOf } from "#/pages/client/records/part";
import type { AskUserQuestionRequest } from "../../data/conversations/messages/ask-user-request";
import type { AnsweredQuestion } from "../bubble";

/** What the user has answered, each with the header of its question; nothing until there are answers. */
export function answeredQuestionsOf(request: AskUserQuestionRequest): readonly AnsweredQuestion[] {
  const { name, response } = request;
  if (name !== "ask_user_questions" || response?.status !== "complete") return [];
  const headers = new Map(
    questionsOf(request).map(({ question, header }) => [question.trim(), header?.trim()]),
  );
  return response.result.map((answer) => ({
    ...answer,
    header: headers.get(answer.question.trim()) || undefined,
  }));
}
