import { withoutUnseen } from "#/base/foreign-text/without-hidden";
import type { AskUserQuestionAnswer, AskUserQuestionItem } from "#/pages/client/records/part";

/** A question as it is asked. Its header is a few words that stand for it. */
export type Question = Readonly<Required<AskUserQuestionItem>>;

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

/** The assistant may leave out whatever it likes. A question without words goes by its number. */
export function toQuestion(
  { question, header, options = [], multiSelect = false }: AskUserQuestionItem,
  index: number,
): Question {
  const text = question.trim() ? question : `Q${index + 1}`;
  return { question: text, header: header?.trim() ? header : text, options, multiSelect };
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
  const answers = chosen.map((value) => withoutUnseen(value === otherChoice ? otherText : value));
  return { question, answer: multiSelect ? answers : (answers[0] ?? "") };
}
