import type { ReactiveList } from "#/base/reactive-list";
import { isFinished } from "../../transport/plain-message";
import type { AskUserQuestionRequest } from "./ask-user-request";
import type { ChatMessage } from "./chat-message";
import { findMessage } from "./live-messages";

interface SentAnswer {
  readonly messages: ReactiveList<ChatMessage>;
  readonly messageId: string;
  /** As the service told it last. */
  question: AskUserQuestionRequest;
  readonly answered: AskUserQuestionRequest;
}

/**
 * What the user has answered, until the service says so too. Each answer lies over its question, whatever else comes of
 * the reply meanwhile.
 */
export class SentAnswers {
  readonly #answers = new Map<string, SentAnswer>();

  /** Puts an answer over its question. */
  add(answer: SentAnswer): void {
    this.#answers.set(answer.question.id, answer);
    replace(answer, answer.question, answer.answered);
  }

  /** Takes an answer away that couldn't be sent. Tells whether it was still there. */
  takeBack(questionId: string): boolean {
    const answer = this.#answers.get(questionId);
    if (answer) replace(answer, answer.answered, answer.question);
    return this.#answers.delete(questionId);
  }

  /** Lets the service change its own questions. */
  around(change: () => void): void {
    for (const answer of this.#answers.values()) replace(answer, answer.answered, answer.question);
    change();
    for (const answer of this.#answers.values()) {
      const parts = findMessage(answer.messages, answer.messageId)?.parts$.peek();
      // A reply that is stored late may lack its question for a while.
      const question = parts?.find((part) => part.kind === "request" && part.id === answer.question.id);
      if (question?.kind === "request") answer.question = question;
      if (!parts || answer.question.done || isFinished(parts)) this.#answers.delete(answer.question.id);
      else replace(answer, answer.question, answer.answered);
    }
  }
}

function replace(
  { messages, messageId }: SentAnswer,
  former: AskUserQuestionRequest,
  next: AskUserQuestionRequest,
): void {
  const parts$ = findMessage(messages, messageId)?.parts$;
  const index = parts$?.peek().indexOf(former) ?? -1;
  if (index >= 0) parts$!.replace(parts$!.peek().with(index, next));
}
