import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import type { AskUserQuestionRequest } from "../data/messages/ask-user-request";
import { fieldsOf, textOf } from "../data/messages/tool-output";
import type { AnsweredQuestion } from "./bubble";

/** What the user has answered, each with the header of its question; nothing until there are answers. */
export function answeredQuestionsOf(request: AskUserQuestionRequest): readonly AnsweredQuestion[] {
  const { name, response, arguments: asked } = request;
  if (name !== "ask_user_questions" || response?.status !== "complete") return [];
  const { questions } = fieldsOf(typeof asked === "string" ? tryParseJson(asked) : asked);
  const headers = new Map(
    [questions]
      .flat()
      .filter(isRecord)
      .map(({ question, header }) => [textOf(question)?.trim(), textOf(header)?.trim()]),
  );
  return response.result.map((answer) => ({
    ...answer,
    header: headers.get(answer.question.trim()) || undefined,
  }));
}
