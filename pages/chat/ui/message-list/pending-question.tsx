import { useEffect } from "react";
import { errorMessageOf } from "#/base/error-message";
import { useValue } from "#/pages/kit/use-value";
import type { ChatStore } from "../../data/chat-store";
import { questionsOf } from "../../render/answered-questions";
import { AskUserQuestion } from "../../render/ask-user-question";
import styles from "./pending-question.module.css";

interface PendingQuestionProps {
  readonly chatStore: ChatStore;
  /** The question is about to go, and the focus with it. */
  readonly onAnswered: () => void;
}

/** What the assistant wants to know before it goes on. */
export function PendingQuestion({ chatStore, onAnswered }: PendingQuestionProps) {
  const request = useValue(chatStore.conversationStore.$.askUserQuestionRequest$);
  const questions = request ? questionsOf(request) : [];
  const isUnreadable = request !== undefined && questions.length === 0;
  useEffect(() => {
    if (isUnreadable) console.warn("Failed to parse askUserQuestionRequest arguments:", request);
  }, [isUnreadable, request]);
  if (!request || isUnreadable) return null;

  const toolCallId = request.id;
  const refuse = (errorText: string) => chatStore.continue({ toolCallId, type: "error", errorText });
  const leave = (sending: Promise<void>) => {
    onAnswered();
    return sending;
  };
  return (
    <div className={styles.question}>
      <AskUserQuestion
        key={toolCallId}
        questions={questions}
        onAnswer={async (result) => {
          try {
            await leave(chatStore.continue({ toolCallId, type: "success", result }));
          } catch (error) {
            await refuse(errorMessageOf(error));
          }
        }}
        onCancel={() => leave(refuse("User Rejected"))}
      />
    </div>
  );
}
