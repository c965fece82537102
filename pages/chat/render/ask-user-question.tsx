import type { AskUserQuestionAnswer, AskUserQuestionItem } from "#/contracts/chat-data/part";

interface AskUserQuestionProps {
  readonly questions: AskUserQuestionItem | readonly AskUserQuestionItem[];
  /** Answers one answer for each question, in their order. The panel waits until it ends. */
  readonly onAnswer: (answers: readonly AskUserQuestionAnswer[]) => Promise<unknown>;
  readonly onCancel: () => Promise<unknown>;
}

/** Asks the user what the assistant wants to know, one question at a time. @public */
export function AskUserQuestion(_props: AskUserQuestionProps) {
  return null;
}
