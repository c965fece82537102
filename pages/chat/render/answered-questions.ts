import { isRecord } from "#/base/is-record";
import { tryParseJson } from "#/base/json";
import { fieldsOf, textOf } from "#/base/read-fields";
import type { AskUserQuestionItem } from "#/pages/client/records/part";
import type { AskUserQuestionRequest } from "../data/conversations/messages/ask-user-request";
import type { AnsweredQuestion } from "./bubble";

/** What the assistant asks. The questions come from a model: a field may be missing, or be something else. */
export function questionsOf({ arguments: asked }: AskUserQuestionRequest): readonly AskUserQuestionItem[] {
  const { questions } = fieldsOf(typeof asked === "string" ? tryParseJson(asked) : asked);
  return [questions].flat().filter(isRecord) as readonly unknown[] as readonly AskUserQuestionItem[];
}

/** What the user has answered, each with the header of its question; nothing until there are answers. */
export function answeredQuestionsOf(request: AskUserQuestionRequest): readonly AnsweredQuestion[] {
  const { name, response } = request;
  if (name !== "ask_user_questions" || response?.status !== "complete") return [];
  const headers = new Map(
    questionsOf(request).map(({ question, header }) => [textOf(question)?.trim(), textOf(header)?.trim()]),
  );
  return response.result.map((answer) => ({
    ...answer,
    header: headers.get(answer.question.trim()) || undefined,
  }));
}
