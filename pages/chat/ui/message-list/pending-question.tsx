/*
 * Shows the question that the store holds for a conversation, and sends back the answer or the
 * refusal. The request names a tool call, whose id keys the form, its draft and the reply. Choices
 * are saved as they are made and dropped only once the store has taken the answer.
 */
import { useEffect, useMemo } from "react";
import { derive } from "#/base/cell";
import { questionsOf } from "#/pages/client/records/part";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import type { ChatStore } from "../../data/chat-store";
import type { ContinueInput } from "../../data/conversations/messages/user-answer";
import { AskUserQuestion } from "../../render/questions/ask-user-question";
import { answerDrafts } from "./answer-drafts";
import styles from "./pending-question.module.css";

interface PendingQuestionProps {
  readonly chatStore: ChatStore;
  readonly conversationId: string;
  /** The question is about to go, and the focus with it. */
  readonly onAnswered: () => void;
}

/** What the assistant wants to know before it goes on. */
export function PendingQuestion({ chatStore, conversationId, onAnswered }: PendingQuestionProps) {
  const t = useTranslate();
  const request = useValue(
    useMemo(() => {
      const { conversationStore } = chatStore;
      return derive(() => conversationStore.getAskUserQuestionRequest(conversationId));
    }, [chatStore, conversationId]),
  );
  const questions = request ? questionsOf(request) : [];
  // A request that yields no questions can't be drawn, so it is logged and nothing is shown; no
  // request at all stays silent.
  const isUnreadable = request !== undefined && questions.length === 0;
  useEffect(() => {
    if (isUnreadable) console.warn("Failed to parse askUserQuestionRequest arguments:", request);
  }, [isUnreadable, request]);
  // Must stay below the hooks, which have to run in the same order at each render.
  if (!request || isUnreadable) return null;

  const toolCallId = request.id;
  // onAnswered comes before the await, while the question is still drawn. If continue fails, clear
  // is skipped, so the draft survives for another try.
  const send = async (answer: ContinueInput) => {
    onAnswered();
    try {
      await chatStore.continue(answer, conversationId);
      answerDrafts.clear(toolCallId);
    } catch (error) {
      console.warn("[PendingQuestion] the answer was not taken", error);
      toast.error(t("askUserQuestion.notSent"));
    }
  };
  return (
    <div className={styles.question}>
      <AskUserQuestion
        key={toolCallId}
        questions={questions}
        choices={answerDrafts.load(toolCallId, questions)}
        onChoose={(choices) => answerDrafts.save(toolCallId, questions, choices)}
        onAnswer={(result) => send({ toolCallId, type: "success", result })}
        onCancel={() => send({ toolCallId, type: "error", errorText: "User Rejected" })}
      />
    </div>
  );
}
