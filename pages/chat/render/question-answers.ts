import { fieldsOf, listOf, textOf } from "#/base/read-fields";
import type { AskUserQuestionAnswer, AskUserQuestionItem } from "#/pages/client/records/part";

/** A question as it is asked. */
export interface Question {
  readonly question: string;
  /** A few words that stand for it. */
  readonly header: string;
  readonly options: readonly { readonly label: string; readonly description: string | undefined }[];
  readonly multiSelect: boolean;
}

/** What the user has chosen for one question so far. */
export interface Choice {
  /** In the order in which they were chosen. */
  readonly chosen: readonly string[];
  /** What stands in the place of `otherChoice`. */
  readonly otherText: string;
}

/** Stands for an answer of the user's own. It never leaves the panel. */
export const otherChoice = "__zavik_ask_user_question_other__";

export const noChoice: Choice = { chosen: [], otherText: "" };

/** Questions come from a model, which may leave out what it likes. */
export function readQuestions(asked: readonly AskUserQuestionItem[]): readonly Question[] {
  return asked.map((item, index) => {
    const question = textOf(item.question)?.trim() ? item.question : `Q${index + 1}`;
    return {
      question,
      header: textOf(item.header)?.trim() ? item.header! : question,
      options: listOf(item.options).flatMap((option) => {
        const { label, description } = fieldsOf(option);
        return typeof label === "string" ? { label, description: textOf(description) } : [];
      }),
      multiSelect: item.multiSelect === true,
    };
  });
}

export function choose({ multiSelect }: Question, { chosen, otherText }: Choice, value: string): Choice {
  if (!multiSelect) return { chosen: [value], otherText };
  const others = chosen.filter((each) => each !== value);
  return { chosen: others.length < chosen.length ? others : [...chosen, value], otherText };
}

export function isAnswered({ chosen, otherText }: Choice): boolean {
  return chosen.length > 0 && (!chosen.includes(otherChoice) || otherText.trim() !== "");
}

export function toAnswer(
  { question, multiSelect }: Question,
  { chosen, otherText }: Choice,
): AskUserQuestionAnswer {
  const answers = chosen.map((value) => (value === otherChoice ? otherText : value));
  return { question, answer: multiSelect ? answers : (answers[0] ?? "") };
}
